import type { EditorOption } from '@/characters/data/editor-template'

export const MBTI_NICKNAMES: Readonly<Record<string, string>> = {
  INTJ: '紫老头',
  INTP: '紫天才',
  ENTJ: '紫司令',
  ENTP: '紫辩手',
  INFJ: '绿老头',
  INFP: '小蝴蝶',
  ENFJ: '绿太阳',
  ENFP: '快乐小狗',
  ISTJ: '蓝管家',
  ISFJ: '蓝守护',
  ESTJ: '蓝总裁',
  ESFJ: '蓝妈妈',
  ISTP: '黄师傅',
  ISFP: '小画家',
  ESTP: '黄大胆',
  ESFP: '显眼包',
}

/** What stands below the four letters; the form may have a name of its own. */
export function mbtiOptionNickname({ value, label }: EditorOption): string | undefined {
  const given = label.trim()
  return given && given !== value.trim() ? given : MBTI_NICKNAMES[value.trim()]
}
