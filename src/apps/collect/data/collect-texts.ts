/**
 * Holds the notebook app's fixed wording, its length limits and two source names, so that screens
 * share one spelling; only the notice for something already collected is put together at run time.
 */
export const COLLECT_SAVED_TEXT = '已收藏'
export const COLLECT_ADDED_TEXT = '已加入手帐'
export const COLLECT_PICK_NOTEBOOK_TEXT = '选择手帐'
export const COLLECT_DEFAULT_NOTEBOOK_TEXT = '默认手帐'
export const COLLECT_SET_DEFAULT_TEXT = '已设为默认'
export const COLLECT_EMPTY_NOTEBOOK_TEXT = '还没写过'
export const COLLECT_AUDIENCE_LABEL = '谁可以看'
export const COLLECT_NO_INVITE_LABEL = '不邀请'
export const COLLECT_COMMENT_STICKER_LABEL = '评论贴纸'
export const COLLECT_TEXT_STICKER_ONLY_TEXT = '仅文字贴纸可以编辑哦'
export const COLLECT_NOTEBOOK_BUSY_TEXT = '有人正在翻阅手帐'
export const COLLECT_BODY_TOO_LONG_TEXT = '正文过长'
export const COLLECT_MESSAGE_UNAVAILABLE_TEXT = '这条消息暂时不能收藏'
export const COLLECT_CONTENT_UNAVAILABLE_TEXT = '这条内容暂时不能收藏'
export const COLLECT_IMAGE_UNAVAILABLE_TEXT = '这张图暂时不能收藏'
export const COLLECT_FAILED_TEXT = '没能收藏'

export const VOICE_MEMO_LABEL = '语音留言'
export const HANDWRITTEN_LETTER_LABEL = '手写信'

/**
 * The general limit for a body, twice the one below for what is written by hand.
 */
export const COLLECT_BODY_MAX_CHARS = 4000
/** Of an entry that the user writes by hand. */
export const COLLECT_SECONDARY_TEXT_LIMIT = 2000

export const COLLECT_SOURCE_APP_RELATIONSHIP = 'relationship'
export const COLLECT_SOURCE_KIND_BOND_CHANGE_VOICE = 'bond_change_voice'

/**
 * A name of nothing but spaces is replaced by the general word for a notebook, so '  ' gives
 * '已经收藏，请在手帐中查看'.
 */
export function alreadyCollectedText(notebookName: string): string {
  return `已经收藏，请在${notebookName.trim() || '手帐'}中查看`
}
