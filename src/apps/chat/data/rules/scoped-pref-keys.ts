/** Settings that an account keeps for a conversation or for a friend. */
export const CONVERSATION_PINNED_PREF_KEY = 'rerazozivuriv.conversationPinnedAt'
export const WECHAT_PEER_REMARK_PREF_KEY = 'rerazozivuriv.wechatPeerRemark'
