/*
 * Decides which theme slots a picker lists, under which heading, and what may be chosen for them.
 * Icon slots and those that begin with an `ELSEWHERE` prefix are left out.
 */
import type { ThemeSlot } from '../data/theme-records'
import { isIconSlot } from './icon-cells'

const OPTIONS: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  fontSize: { small: '小', standard: '标准', large: '大', xlarge: '超大' },
  'system.icon.shape': { squircle: '圆角方', circle: '正圆' },
  'system.visual.style': {
    cheese: '晨曦奶酪',
    letter: '午间来信',
    ins: '黑白',
    pink: '粉色心动',
    violet: '恋与自由',
  },
}

/** Value and label of what a slot may be. */
export function slotOptions({ slotType, slotKey }: ThemeSlot): [string, string][] {
  // Font sizes are found by the slot's type, the rest by key. A slot without listed options gives
  // an empty list.
  return Object.entries(OPTIONS[slotType === 'fontSize' ? slotType : slotKey] ?? {})
}

/** Bubbles and fonts are chosen on pages of their own. */
const ELSEWHERE = ['wechat.bubble.', 'wechat.avatar.chat.', 'system.font.']

function titleOf({ slotKey }: ThemeSlot): string {
  if (slotKey.startsWith('system.color.')) return '颜色'
  return slotKey === 'system.icon.shape' ? '字号与形状' : '其它'
}

/** In the order in which the server names them. */
export function themeSlotSections(slots: readonly ThemeSlot[]): { title: string; slots: ThemeSlot[] }[] {
  const sections = new Map<string, ThemeSlot[]>()
  for (const slot of slots) {
    const { slotKey, userEditable, visibleInPicker, presetPickerSelectable } = slot
    // A missing `presetPickerSelectable` counts as allowed; an explicit false does not.
    if (!userEditable || !visibleInPicker || presetPickerSelectable === false) continue
    if (isIconSlot(slotKey) || ELSEWHERE.some((start) => slotKey.startsWith(start))) continue
    const title = titleOf(slot)
    // The map keeps the order of first entry, so a section stands where its first slot came.
    sections.set(title, [...(sections.get(title) ?? []), slot])
  }
  return [...sections].map(([title, members]) => ({ title, slots: members }))
}
