/** For apps that the home screen doesn't name. */
const FALLBACK_APP_LABELS = new Map([
  ['rerazozivuriv', '聊天'],
  ['jianmian', '见面'],
  ['veridezi', 'X'],
  ['dovuvarozire', '故事'],
  ['theme_center', '美化'],
  ['char_manager', '通讯录'],
  ['mask_manager', '面具'],
  ['zizeruzerozora', '查岗'],
  ['vidavodidoraredezid', '朋友圈'],
  ['notification_center', '通知中心'],
  ['corvanepet', '桌宠'],
  ['ziverorozuz', '待办'],
  ['corvaneletter', '来信'],
  ['radezazeravavu', '手帐'],
  ['tuijian', '角色'],
  ['character_moment', '此刻'],
  ['zovadudureveviv', '助手'],
  ['settings', '设置'],
])

/**
 * An id that isn't in the map gets 'App', so the label is never empty: 'settings' gives '设置', an
 * unlisted id 'App'. The id has to match exactly, without spaces around it.
 */
export const fallbackAppLabel = (appId: string): string => FALLBACK_APP_LABELS.get(appId) ?? 'App'
