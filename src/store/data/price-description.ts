/*
 * Fetches the text that explains battery prices and brings it into a shape in which no field is
 * absent. A response without a config object is an error, but gaps within the config are filled
 * with an empty string, the simple mode or a default text.
 */
import { isDictionary, trimmedText } from '@/platform/read-values'
import { batteryStoreFetch } from './battery-store-http'

export interface BatteryPriceRichSlots {
  basicTitle: string
  basicSubtitle: string
  scalingTitle: string
  scalingLines: string[]
  multiplierNote: string
  voiceNote: string
  footnote: string
}

export interface BatteryPriceDescription {
  body: string
  displayMode: 'rich' | 'simple'
  richSlots: BatteryPriceRichSlots
}

export const PRICE_RULE_DEFAULT_SLOTS: Readonly<BatteryPriceRichSlots> = {
  basicTitle: '基础消耗',
  basicSubtitle: '1v1 互动按轮计费，人多会叠加',
  scalingTitle: '人数与加码',
  scalingLines: ['群聊 / 多人见面：每多 1 人，每轮 +1', '记忆提取：每轮 1', '此刻 / 角色动态：每轮 2'],
  multiplierNote: '旗舰模型消耗 ×2',
  voiceNote: '语音消息统一 3 个小电池',
  footnote: '具体扣费以实际账单为准',
}

/** Titles and notes fall back to their usual words; the two small lines may be left out. */
export function normalizePriceRichSlots(value: unknown): BatteryPriceRichSlots {
  const usual = PRICE_RULE_DEFAULT_SLOTS
  // The copy is shallow: scalingLines is still the array of the defaults, so callers must not
  // change it in place.
  if (!isDictionary(value)) return { ...usual }
  // Lines become trimmed text and empty ones go: [' a ', null, ''] gives ['a']. If none is left,
  // the usual lines are used.
  const lines = Array.isArray(value.scalingLines)
    ? value.scalingLines.map((line) => String(line ?? '').trim()).filter(Boolean)
    : []
  // An empty text counts as absent for the slots with a fallback. basicSubtitle and footnote have
  // none here, yet they do get their usual words when the whole value isn't an object.
  return {
    basicTitle: trimmedText(value.basicTitle) || usual.basicTitle,
    basicSubtitle: trimmedText(value.basicSubtitle),
    scalingTitle: trimmedText(value.scalingTitle) || usual.scalingTitle,
    scalingLines: lines.length ? lines : usual.scalingLines,
    multiplierNote: trimmedText(value.multiplierNote) || usual.multiplierNote,
    voiceNote: trimmedText(value.voiceNote) || usual.voiceNote,
    footnote: trimmedText(value.footnote),
  }
}

export async function getBatteryPriceDescription(): Promise<BatteryPriceDescription> {
  const { config } = await batteryStoreFetch<{ config?: unknown }>('/v1/battery-store/price-description')
  if (!isDictionary(config)) throw new Error('price_description_missing')
  return {
    body: typeof config.body === 'string' ? config.body : '',
    displayMode: config.displayMode === 'rich' ? 'rich' : 'simple',
    richSlots: normalizePriceRichSlots(config.richSlots),
  }
}
