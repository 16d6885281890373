/*
 * Gives each notification state its tone and wording, so that a view can look them up by state.
 */
import type { NotificationStatusSnapshot } from '@/core/push/notification-status'

/**
 * Adds two passing states to those of the snapshot, for the time while a switch is under way.
 */
export type PushState = NotificationStatusSnapshot['status'] | 'enabling' | 'disabling'

export interface PushStateTexts {
  tone: 'primary' | 'warning' | 'danger' | 'neutral'
  title: string
  subtitle: string
  /** Below the switch. */
  row: string
}

/**
 * Shown for on, off and a denied permission, where the row has no hint of its own.
 */
const CARE = '及时收到Ta的想念和关心'

/**
 * The Record type makes a new status fail type checking until it has texts here.
 */
export const PUSH_STATE_TEXTS: Readonly<Record<PushState, PushStateTexts>> = {
  enabling: {
    tone: 'warning',
    title: '正在开启通知',
    subtitle: '系统正在完成通知设置，请稍候。',
    row: '正在开启通知…',
  },
  disabling: {
    tone: 'warning',
    title: '正在关闭通知',
    subtitle: '正在关闭当前设备的系统通知。',
    row: '正在关闭通知…',
  },
  needs_pwa: {
    tone: 'warning',
    title: '请先添加到主屏幕',
    subtitle: '从 Safari 分享菜单添加到主屏幕后，再从桌面图标打开。',
    row: '请先从主屏幕图标打开后再开启',
  },
  unsupported: {
    tone: 'neutral',
    title: '当前环境不支持通知',
    subtitle: '请使用支持通知的浏览器，或使用 iPhone App。',
    row: '此浏览器或运行环境暂不支持通知',
  },
  permission_denied: {
    tone: 'danger',
    title: '通知权限已关闭',
    subtitle: '请到设置中允许通知后再开启。',
    row: CARE,
  },
  unavailable: {
    tone: 'warning',
    title: '通知服务暂不可用',
    subtitle: '请稍后再试。',
    row: '刚才没有开启成功，可以再试一次',
  },
  on: { tone: 'primary', title: '已开启通知', subtitle: '新消息会通过系统通知提醒你。', row: CARE },
  off: { tone: 'neutral', title: '未开启通知', subtitle: '开启后，新消息会通过系统通知提醒你。', row: CARE },
}
