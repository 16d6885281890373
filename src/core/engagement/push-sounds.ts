export const DEFAULT_PUSH_SOUND = 'default'

const DEFAULT_LABEL = '默认'

/** The sounds that the iPhone app brings, with the file that a push names. */
export const IOS_PUSH_SOUNDS = [
  { id: 'jimu', label: '积木', file: 'push_jimu.caf' },
  { id: 'keai', label: '可爱', file: 'push_keai.caf' },
  { id: 'qingcui', label: '清脆', file: 'push_qingcui.caf' },
  { id: 'linggan', label: '灵感', file: 'push_linggan.caf' },
  { id: 'lailuo', label: '来啰', file: 'push_lailuo.caf' },
] as const

export function pushSoundLabel(id: string): string {
  return IOS_PUSH_SOUNDS.find((sound) => sound.id === id)?.label ?? DEFAULT_LABEL
}

export function isValidPushSoundId(id: string): boolean {
  return id === DEFAULT_PUSH_SOUND || IOS_PUSH_SOUNDS.some((sound) => sound.id === id)
}
