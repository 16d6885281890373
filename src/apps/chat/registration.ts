/*
 * Declares which pages belong to the chat app and the notification center, and exports a further
 * group of pages that has no app id. Each page name maps to a function around a dynamic import, so
 * a page's module is asked for when that function runs, not when the table is read. The import
 * paths are relative to this folder and must follow a page that moves. The satisfies checks hold
 * the tables to the registry's types while TypeScript still knows their exact page names.
 */
import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'

/**
 * The default page and the dock home page are names of keys in pages, so renaming Layout means
 * changing all three.
 */
export const chatApp = {
  appId: 'rerazozivuriv',
  defaultPage: 'Layout',
  dockHomePages: ['Layout'],
  pages: {
    Layout: lazyPage(() => import('./pages/WeChatLayout.vue')),
    ConversationList: lazyPage(() => import('./pages/ConversationListPage.vue')),
    ChatRoom: lazyPage(() => import('./room/ChatRoomPage.vue')),
    ChatPhotoUpload: lazyPage(() => import('./pages/photo-upload/ChatPhotoUploadPage.vue')),
    ChatInfo: lazyPage(() => import('./pages/info/ChatInfoPage.vue')),
    ChatInfoProactiveBehavior: lazyPage(() => import('./pages/settings/ProactiveBehaviorPage.vue')),
    MessageSearch: lazyPage(() => import('./search/WechatMessageSearchPage.vue')),
    FriendRequests: lazyPage(() => import('./pages/friends/FriendRequestsPage.vue')),
    FriendProfile: lazyPage(() => import('./pages/friends/FriendProfilePage.vue')),
    WalletMessageDetail: lazyPage(() => import('./wallet/detail/WalletMessageDetailPage.vue')),
    SendRedPacket: lazyPage(() => import('./wallet/send/SendRedPacketPage.vue')),
    SendTransfer: lazyPage(() => import('./wallet/send/SendTransferPage.vue')),
    WechatSettings: lazyPage(() => import('./pages/friends/WechatSettingsPage.vue')),
    BlockList: lazyPage(() => import('./pages/friends/BlockListPage.vue')),
    CreateGroup: lazyPage(() => import('./pages/group/CreateGroupPage.vue')),
    CreateStickerPack: lazyPage(() => import('./stickers/CreateStickerPackPage.vue')),
    EditStickerPack: lazyPage(() => import('./stickers/EditStickerPackPage.vue')),
    AddStandaloneSticker: lazyPage(() => import('./stickers/AddStandaloneStickerPage.vue')),
  },
} satisfies AppRegistration

/**
 * Leaves out dockHomePages, which the registration type allows.
 */
export const notificationCenterApp = {
  appId: 'notification_center',
  defaultPage: 'InboxList',
  pages: {
    InboxList: lazyPage(() => import('./pages/inbox/InboxListPage.vue')),
  },
} satisfies AppRegistration

/** Shown by the settings app. */
export const chatSettingsPages = {
  MyWallet: lazyPage(() => import('./wallet/my/MyWalletPage.vue')),
  ChatSettings: lazyPage(() => import('./pages/settings/ChatSettingsPage.vue')),
  ConversationSummarySettings: lazyPage(() => import('./pages/settings/ConversationSummarySettingsPage.vue')),
} satisfies AppPages
