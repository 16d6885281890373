/** Icons that a user can choose for the pages of the chat app, by the id under which a choice is stored. */
const PAGE_ICONS: Readonly<Record<string, { label: string; iconClass: string }>> = {
  'caret-left': { label: '返回', iconClass: 'ph-bold ph-caret-left' },
  'arrow-left': { label: '左箭头', iconClass: 'ph-bold ph-arrow-left' },
  'plus-circle': { label: '圆形加号', iconClass: 'ph-bold ph-plus-circle' },
  plus: { label: '加号', iconClass: 'ph-bold ph-plus' },
  'dots-three-outline-vertical': { label: '更多', iconClass: 'ph-bold ph-dots-three-outline-vertical' },
  'gear-six': { label: '设置', iconClass: 'ph-bold ph-gear-six' },
  'paper-plane-right': { label: '发送', iconClass: 'ph-fill ph-paper-plane-right' },
  'paper-plane-tilt': { label: '纸飞机', iconClass: 'ph-fill ph-paper-plane-tilt' },
  'arrow-up': { label: '上箭头', iconClass: 'ph-bold ph-arrow-up' },
  smiley: { label: '表情', iconClass: 'ph-bold ph-smiley' },
  microphone: { label: '麦克风', iconClass: 'ph-bold ph-microphone' },
  phone: { label: '电话', iconClass: 'ph-bold ph-phone' },
  keyboard: { label: '键盘', iconClass: 'ph-bold ph-keyboard' },
  image: { label: '照片', iconClass: 'ph-fill ph-image' },
  'users-four': { label: '见面', iconClass: 'ph-fill ph-users-four' },
  users: { label: '合照', iconClass: 'ph-fill ph-users' },
  'hand-palm': { label: '手掌', iconClass: 'ph-fill ph-hand-palm' },
  'magic-wand': { label: '魔杖', iconClass: 'ph-fill ph-magic-wand' },
  'sliders-horizontal': { label: '调节', iconClass: 'ph-fill ph-sliders-horizontal' },
  'list-checks': { label: '清单', iconClass: 'ph-bold ph-list-checks' },
  'chat-circle-dots': { label: '对话', iconClass: 'ph-fill ph-chat-circle-dots' },
  x: { label: '关闭', iconClass: 'ph-bold ph-x' },
  check: { label: '确认', iconClass: 'ph-bold ph-check' },
  sparkle: { label: '闪光', iconClass: 'ph-fill ph-sparkle' },
  camera: { label: '相机', iconClass: 'ph-bold ph-camera' },
  'phone-fill': { label: '实心电话', iconClass: 'ph-fill ph-phone' },
  'envelope-simple': { label: '信封', iconClass: 'ph-fill ph-envelope-simple' },
  'currency-circle-dollar': { label: '钱币', iconClass: 'ph-fill ph-currency-circle-dollar' },
  'user-plus': { label: '加人', iconClass: 'ph-bold ph-user-plus' },
  fish: { label: '鱼', iconClass: 'ph-bold ph-fish' },
  'fish-fill': { label: '实心鱼', iconClass: 'ph-fill ph-fish' },
  'brackets-round': { label: '括号', iconClass: 'ph-bold ph-brackets-round' },
  'pencil-simple-line': { label: '编辑', iconClass: 'ph-bold ph-pencil-simple-line' },
  heart: { label: '赞', iconClass: 'ph-bold ph-heart' },
  'chat-circle': { label: '评论', iconClass: 'ph-bold ph-chat-circle' },
}

/** All of them, to choose from. */
export const PAGE_ICON_CHOICES = Object.entries(PAGE_ICONS).map(([id, { label }]) => ({ id, label }))

/**
 * 'bold' stands for the class as listed, so an icon listed with 'ph-fill' stays filled under it.
 * The other two replace the listed weight.
 */
export type PageIconStroke = 'bold' | 'regular' | 'light'

/** The class of the icon, else of the fallback; empty when neither is known. */
export function resolvePageIconClass(iconId: string | undefined, fallbackId: string): string {
  // The array's order sets the preference: an unset or unlisted iconId passes on to fallbackId.
  // hasOwn matters because ids come from stored text; a plain lookup of 'toString' would find the
  // inherited function, which has no iconClass.
  const known = [iconId, fallbackId].find((id) => id !== undefined && Object.hasOwn(PAGE_ICONS, id))
  // Undefined ids were refused above, so undefined here can only mean that neither id is listed.
  // The assertion rests on the same hasOwn check.
  return known === undefined ? '' : PAGE_ICONS[known]!.iconClass
}

/**
 * The icon is resolved first and restyled after, so a fallback follows the chosen stroke too:
 * 'toString' with fallback 'image' and stroke 'light' gives 'ph-light ph-image'.
 */
export function pageIconClassInStroke(
  iconId: string | undefined,
  fallbackId: string,
  stroke: PageIconStroke = 'bold',
): string {
  const iconClass = resolvePageIconClass(iconId, fallbackId)
  if (stroke === 'bold') return iconClass
  // Swaps just the leading weight class. The anchor keeps the icon's own name out of the match,
  // and the lookahead leaves the space where it is: 'ph-bold ph-smiley' becomes 'ph ph-smiley' for
  // regular and 'ph-light ph-smiley' for light. An empty class doesn't match and stays empty.
  return iconClass.replace(/^ph-(bold|fill)(?= )/, stroke === 'regular' ? 'ph' : 'ph-light')
}
