/*
 * Keeps the single banner that is shown across the app. The show functions fill in a code and
 * texts and all end in `showGlobalActionBanner`, which replaces whatever banner is there; nothing
 * is queued. Readers get a readonly ref and take the banner away through `dismiss`.
 */
import { readonly, type Ref } from 'vue'
import { stateOf } from '@/core/session/forgetting'

export interface GlobalActionBannerContent {
  /** What ran out. */
  code: string
  title: string
  body: string
  /** Leads to the battery store. */
  primaryLabel: string
  secondaryLabel: string
}

export interface GlobalActionBanner extends GlobalActionBannerContent {
  /** New each time, also for the same code. */
  id: string
}

const banner = stateOf<GlobalActionBanner | null>('user', () => null)

export function showGlobalActionBanner(content: GlobalActionBannerContent): void {
  // The id joins code and clock, as in `battery_insufficient:1700`, so a repeated banner can be
  // told from the one before.
  banner.value = { ...content, id: `${content.code}:${Date.now()}` }
}

export function showVoiceCardInsufficientBanner(): void {
  showGlobalActionBanner({
    code: 'voice_card_insufficient',
    title: '音色卡已用完',
    body: '购买后可以继续复刻声音。',
    primaryLabel: '去购买',
    secondaryLabel: '稍后再去',
  })
}

/**
 * `code` stands after the spread, so a `code` that slips in with the texts can't replace it.
 */
export function showCallDurationExhaustedBanner(texts: Omit<GlobalActionBannerContent, 'code'>): void {
  showGlobalActionBanner({ ...texts, code: 'call_duration_exhausted' })
}

/**
 * Only a missing code or body gets the default; an empty string is kept.
 */
export function showBatteryInsufficientBanner(options: { code?: string; body?: string } = {}): void {
  showGlobalActionBanner({
    code: options.code ?? 'battery_insufficient',
    title: 'Corvane电量不足',
    body: options.body ?? '充电后可以发起新的互动。',
    primaryLabel: '去充电',
    secondaryLabel: '稍后再去',
  })
}

export function dismissGlobalActionBanner(): void {
  banner.value = null
}

export function useGlobalActionBanner(): {
  banner: Readonly<Ref<GlobalActionBanner | null>>
  dismiss: () => void
} {
  return { banner: readonly(banner), dismiss: dismissGlobalActionBanner }
}
