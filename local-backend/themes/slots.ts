/**
 * Builds the table of slots that a theme can fill, each with a type, a display name, a default and
 * an owner. Colours, bubbles and apps are kept as compact lists, which SLOTS unfolds into one
 * array; THEME_SLOTS then adds the fields that a slot does not have. The order of that array
 * matters, since sortOrder comes from the position.
 */
const APPS = [
  'rerazozivuriv',
  'vidavodidoraredezid',
  'jianmian',
  'veridezi',
  'dovuvarozire',
  'theme_center',
  'char_manager',
  'mask_manager',
  'zizeruzerozora',
  'settings',
  'notification_center',
  'corvanepet',
  'ziverorozuz',
  'corvaneletter',
  'radezazeravavu',
  'tarvo',
  'tuijian',
  'character_moment',
  'zovadudureveviv',
]

/**
 * Each optional field has a fallback in THEME_SLOTS.
 */
interface Slot {
  slotKey: string
  slotType: string
  displayNameZh: string
  defaultValue?: string
  ownerAppId?: string
  description?: string
  visibleInPicker?: boolean
}

/**
 * The default of system.color.primary is also looked up by theme-state.ts, which lays it under a
 * preset's values, so that key has to stay in this list.
 */
const COLORS: [key: string, name: string, color: string, description?: string][] = [
  ['system.color.primary', '主色', '#FEE500', '按钮、开关和自己的气泡'],
  ['system.color.onPrimary', '主色上的文字', '#191919'],
  ['system.color.bg', '桌面底色', '#FAF8F4', '没有壁纸时的桌面，仅浅色模式'],
  ['system.color.surface', '卡片', '#FFFFFF', '仅浅色模式'],
  ['system.color.text', '文字', '#191919', '仅浅色模式'],
  ['system.color.text.secondary', '次要文字', '#766B64', '仅浅色模式'],
  ['system.color.border', '分隔线', '#EDE9E4', '仅浅色模式'],
  ['system.color.notification', '角标', '#F0503C'],
]

/**
 * Apart from COLORS because these get an owner of their own, while COLORS fall back to 'system'.
 */
const BUBBLES: [key: string, name: string, color: string][] = [
  ['wechat.bubble.mine.bg', '我的气泡', '#FEE500'],
  ['wechat.bubble.mine.text', '我的气泡文字', '#191919'],
  ['wechat.bubble.peer.bg', '对方气泡', '#FFFFFF'],
  ['wechat.bubble.peer.text', '对方气泡文字', '#191919'],
]

const icon = (slotKey: string): Slot => ({
  slotKey,
  slotType: 'url',
  displayNameZh: '应用图标',
  visibleInPicker: false,
})

/**
 * Each app yields three icon slots, one per place: tuijian gets system.icon.app.tuijian,
 * system.icon.desktop.app.tuijian and system.icon.dock.app.tuijian. The first slot has sortOrder
 * 10 and the second 20, so a slot put in between renumbers those after it.
 */
const SLOTS: Slot[] = [
  { slotKey: 'system.visual.style', slotType: 'enum', displayNameZh: '视觉风格', defaultValue: 'cheese' },
  ...COLORS.map(([slotKey, displayNameZh, defaultValue, description]) => ({
    slotKey,
    slotType: 'color',
    displayNameZh,
    defaultValue,
    description,
  })),
  { slotKey: 'system.icon.shape', slotType: 'enum', displayNameZh: '图标形状', defaultValue: 'squircle' },
  {
    slotKey: 'system.font.size.body',
    slotType: 'fontSize',
    displayNameZh: '正文字号',
    defaultValue: 'standard',
  },
  { slotKey: 'system.font.family', slotType: 'font', displayNameZh: '显示字体', defaultValue: 'default' },
  ...BUBBLES.map(([slotKey, displayNameZh, defaultValue]) => ({
    slotKey,
    slotType: 'color',
    displayNameZh,
    defaultValue,
    ownerAppId: 'rerazozivuriv',
  })),
  {
    slotKey: 'tuijian.color.accent',
    slotType: 'color',
    displayNameZh: '推荐页强调色',
    defaultValue: '#FEE500',
    ownerAppId: 'tuijian',
  },
  icon('system.icon.dock.home'),
  ...APPS.flatMap((appId) =>
    ['app', 'desktop.app', 'dock.app'].map((place) => icon(`system.icon.${place}.${appId}`)),
  ),
]

/** Everything that a theme can set. */
export const THEME_SLOTS = SLOTS.map((slot, index) => ({
  defaultValue: null,
  ownerAppId: 'system',
  description: null,
  userEditable: true,
  visibleInPicker: true,
  presetPickerSelectable: true,
  sortOrder: (index + 1) * 10,
  ...slot,
}))
