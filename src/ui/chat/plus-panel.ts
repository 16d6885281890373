export type PlusPanelAction =
  'photo' | 'camera' | 'jianmian' | 'voice-call' | 'red-packet' | 'transfer' | 'small-command' | 'rudedir'

export interface ChatPlusPanelItem {
  label: string
  /** Under which the user's own icon is stored. */
  iconKey: string
  fallbackIcon: string
  shown: 'always' | 'native-camera' | 'voice-call' | 'direct'
  action: PlusPanelAction
}

/** What a conversation and its phone allow. */
export interface PlusPanelContext {
  nativeCamera: boolean
  voiceCall: boolean
  direct: boolean
}

const item = (
  label: string,
  icon: string,
  fallbackIcon: string,
  shown: ChatPlusPanelItem['shown'],
  action: PlusPanelAction,
): ChatPlusPanelItem => ({ label, iconKey: `wechat.chat.${icon}`, fallbackIcon, shown, action })

/** The panel that the plus button of a chat opens. */
export const CHAT_PLUS_PANEL_ITEMS: readonly ChatPlusPanelItem[] = [
  item('照片', 'photoIcon', 'image', 'always', 'photo'),
  item('拍摄', 'cameraIcon', 'camera', 'native-camera', 'camera'),
  item('见面', 'jianmianIcon', 'users-four', 'always', 'jianmian'),
  item('语音通话', 'plusVoiceCallIcon', 'phone-fill', 'voice-call', 'voice-call'),
  item('红包', 'redPacketIcon', 'envelope-simple', 'always', 'red-packet'),
  item('转账', 'transferIcon', 'currency-circle-dollar', 'always', 'transfer'),
  item('小指令', 'smallCommandIcon', 'hand-palm', 'always', 'small-command'),
  item('合照', 'rudedirIcon', 'users', 'direct', 'rudedir'),
]

export function isPlusPanelItemVisible(
  { shown }: Pick<ChatPlusPanelItem, 'shown'>,
  { nativeCamera, voiceCall, direct }: PlusPanelContext,
): boolean {
  if (shown === 'native-camera') return nativeCamera
  if (shown === 'voice-call') return voiceCall
  return shown !== 'direct' || direct === true
}

/** For the settings pages, where the icon itself is chosen. */
export function plusPanelItemIconLabel({ label }: Pick<ChatPlusPanelItem, 'label'>): string {
  return `${label}图标`
}
