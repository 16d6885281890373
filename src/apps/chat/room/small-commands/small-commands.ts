export type SmallCommandId =
  | 'memory_suppression'
  | 'remind_me'
  | 'friendcircle_request'
  | 'voice_call_request'
  | 'tarvo_takeout'
  | 'transfer_me'
  | 'voice_request'
  | 'voice_only'
  | 'voice_restore'
  | 'voice_disable'

/** A fixed phrase with which the user steers the character of a direct chat. */
export interface SmallCommand {
  id: SmallCommandId
  title: string
  listCopy: string
  /** How a text that the user wrote is told to be this command. */
  match: 'exact' | 'prefix' | 'includes'
  triggers: readonly string[]
  /** What the panel sends; without it the user fills in a form. */
  sendBody?: string
  panelKind: 'form' | 'remind' | 'action' | 'choice'
  requiresWalletEnabled?: boolean
  showInList?: boolean
  /** Shown once the message has arrived; null when the text depends on the character. */
  noticeText: string | null
}

export const FORBID_TOPIC = '不要再提'

/** In the order of the panel. Of two triggers of one length the earlier wins. */
export const SMALL_COMMANDS: readonly SmallCommand[] = [
  {
    id: 'memory_suppression',
    title: '不要提起',
    listCopy: '一段时间内不让 Ta 提起某个话题',
    match: 'prefix',
    triggers: [
      FORBID_TOPIC,
      '不要提',
      '别再提',
      '不要再说',
      '不要说',
      '别说',
      '禁止再说',
      '禁止说',
      '别再聊',
      '不要再聊',
      '不要聊',
      '禁止再聊',
      '禁止聊',
    ],
    panelKind: 'form',
    noticeText: 'Ta决定收起这个话题',
  },
  {
    id: 'remind_me',
    title: '提醒我',
    listCopy: '让 Ta 到点提醒你一件事',
    match: 'exact',
    triggers: [],
    panelKind: 'remind',
    noticeText: null,
  },
  {
    id: 'friendcircle_request',
    title: '发朋友圈',
    listCopy: '让 Ta 发一条朋友圈',
    match: 'exact',
    triggers: ['发个朋友圈', '发个朋友圈。', '发朋友圈', '发朋友圈。'],
    sendBody: '发个朋友圈',
    panelKind: 'action',
    noticeText: 'Ta正在想发什么',
  },
  {
    id: 'voice_call_request',
    title: '给我打语音',
    listCopy: '让 Ta 打过来一通语音',
    match: 'exact',
    triggers: ['给我打语音', '给我打语音。', '给我打一下语音', '给我打个语音'],
    sendBody: '给我打语音',
    panelKind: 'action',
    noticeText: null,
  },
  {
    id: 'tarvo_takeout',
    title: '给我点外卖',
    listCopy: '让 Ta 在Tarvo给你点一份外卖',
    match: 'includes',
    triggers: ['给我点外卖', '给我点个外卖', '我想吃外卖', '我要吃外卖', '我饿了', '我好饿'],
    sendBody: '给我点外卖',
    panelKind: 'action',
    noticeText: null,
  },
  {
    id: 'transfer_me',
    title: '转我一点',
    listCopy: '让 Ta 从自己的钱包转一点给你',
    match: 'exact',
    triggers: ['转我一点', '转我一点。', '转我一点嘛', '转我一点嘛。'],
    sendBody: '转我一点嘛。',
    panelKind: 'action',
    requiresWalletEnabled: true,
    noticeText: 'Ta正在查自己的余额',
  },
  {
    id: 'voice_request',
    title: '发语音',
    listCopy: '让 Ta 发一条语音消息',
    match: 'exact',
    triggers: ['发语音', '发语音。', '发个语音', '发个语音。'],
    sendBody: '发语音',
    panelKind: 'choice',
    noticeText: 'Ta按住了语音条，正在说话',
  },
  {
    id: 'voice_only',
    title: '只发语音',
    listCopy: '让 Ta 之后只发语音消息',
    match: 'exact',
    triggers: ['只发语音', '只发语音吧', '只发语音。', '只能发语音'],
    sendBody: '只发语音',
    panelKind: 'action',
    showInList: false,
    noticeText: 'Ta按住了语音条，正在说话',
  },
  {
    id: 'voice_restore',
    title: '正常回',
    listCopy: '让 Ta 恢复成文字和语音都能发',
    match: 'exact',
    triggers: ['可以打字了', '正常回就行', '不用只发语音了'],
    sendBody: '可以打字了',
    panelKind: 'action',
    showInList: false,
    noticeText: 'Ta恢复了手机的出厂设置',
  },
  {
    id: 'voice_disable',
    title: '不要发语音',
    listCopy: '不让 Ta 再发语音消息',
    match: 'exact',
    triggers: ['不要发语音了', '不要发语音'],
    sendBody: '不要发语音了',
    panelKind: 'action',
    noticeText: 'Ta决定不再发语音消息了',
  },
]
