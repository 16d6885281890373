import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

const conversationList = lazyPage(() => import('./pages/ConversationListPage.vue'))

export const chatApp: AppRegistration = {
  appId: 'rerazozivuriv',
  defaultPage: 'Layout',
  dockHomePages: ['Layout'],
  pages: {
    Layout: conversationList,
    ConversationList: conversationList,
    ChatRoom: placeholderPage('聊天'),
    ChatPhotoUpload: placeholderPage('上传照片'),
    ChatInfo: placeholderPage('聊天设置'),
    ChatInfoProactiveBehavior: placeholderPage('允许主动行为'),
    MessageSearch: placeholderPage('查找聊天记录'),
    FriendRequests: placeholderPage('新的朋友'),
    FriendProfile: placeholderPage('详细资料'),
    WalletMessageDetail: placeholderPage('红包详情'),
    SendRedPacket: placeholderPage('发红包'),
    SendTransfer: placeholderPage('转账'),
    WechatSettings: placeholderPage('设置'),
    BlockList: placeholderPage('黑名单'),
    CreateGroup: placeholderPage('发起群聊'),
    CreateStickerPack: placeholderPage('添加表情包'),
    EditStickerPack: placeholderPage('编辑表情包'),
    AddStandaloneSticker: placeholderPage('添加单个表情'),
  },
}

export const notificationCenterApp: AppRegistration = {
  appId: 'notification_center',
  defaultPage: 'InboxList',
  pages: {
    InboxList: placeholderPage('通知中心'),
  },
}

/** Shown by the settings app. */
export const chatSettingsPages: AppPages = {
  MyWallet: placeholderPage('我的Orvil卡'),
  ChatSettings: placeholderPage('聊天设置'),
  ConversationSummarySettings: placeholderPage('发生事件记忆'),
}
