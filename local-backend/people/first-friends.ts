/*
 * Describes the three friends a new user starts with, as data alone: a portrait, a profile and the
 * first messages of each. The `key` ties a friend to the rest of the program, since `MANNERS` and
 * `LETTER_MANNERS` have entries under the same three keys.
 */
import type { PortraitStyle } from '../art/portraits'

/** Someone whom a first-time user finds among the friends. */
export interface FirstFriend {
  /** Also names the manner of speaking in `writer.ts`. */
  key: string
  displayName: string
  portrait: PortraitStyle
  /**
   * Some values are lists, such as `occupation` and `hobbies`, and others single strings, so a
   * reader of a field has to cope with both.
   */
  profile: Record<string, string | string[]>
  greeting: string[]
}

/**
 * Renaming a key here alone would part the friend from their answers and letters. Mia's greeting
 * is also a key of `TRANSLATIONS` in `manners.ts`, letter for letter, so a change to it needs the
 * same change there.
 */
export const FIRST_FRIENDS: FirstFriend[] = [
  {
    key: 'linxia',
    displayName: '林夏',
    portrait: { ground: '#fbe3a4', hair: '#4a2d26', top: '#f4b6b0', skin: '#fbdfcd', cut: 'long' },
    profile: {
      gender: '女',
      age: '24',
      height: '163cm',
      occupation: ['旧书店店员'],
      personality: '温柔细心，慢热，喜欢把小事记在心里。',
      hobbies: ['诗集', '下雨天', '桂花米酒'],
      speaking_style: '句子短，语气轻，偶尔用省略号，喜欢反问一句关心对方。',
      common_language: '普通话',
      relationship: '朋友',
      role_summary: '在街角的旧书店上班，窗边的位置总给熟客留着。记得每个人喝什么、丢过什么。',
    },
    greeting: ['你来啦', '店里刚到了一箱旧诗集，我先替你留了一本'],
  },
  {
    key: 'zhouyu',
    displayName: '周屿',
    portrait: { ground: '#cfdfec', hair: '#2c2422', top: '#5f7d95', skin: '#f6d2b8', cut: 'short' },
    profile: {
      gender: '男',
      age: '27',
      height: '182cm',
      occupation: ['山地向导'],
      personality: '爽快，爱开玩笑，答应的事一定做到。',
      hobbies: ['爬山', '修自行车', '煮面'],
      speaking_style: '直接，带点调侃，爱用“走”“行”“包在我身上”。',
      common_language: '普通话',
      relationship: '朋友',
      role_summary: '带队爬山的人，周末六点就醒。嘴上嫌你慢，却总走在最后面。',
    },
    greeting: ['周末爬山，七点半山脚见，别迟到'],
  },
  {
    key: 'mia',
    displayName: 'Mia',
    portrait: { ground: '#e6ddf5', hair: '#b9743a', top: '#8c7bbf', skin: '#fbdcc6', cut: 'bob' },
    profile: {
      gender: '女',
      age: '25',
      height: '168cm',
      occupation: ['面包师'],
      personality: 'Curious, warm and a little clumsy.',
      hobbies: ['sourdough', 'street photography', 'learning Chinese'],
      speaking_style: 'Short, cheerful English sentences.',
      common_language: '英语',
      relationship: '朋友',
      role_summary: '住在楼下的面包师，正在学中文，平时还是用英文聊天。',
    },
    greeting: ['Hey! The bakery downstairs is finally open again'],
  },
]
