/*
 * Plays a bond change on a toast card as a timed sequence. start() writes the end state, with
 * gains still hidden if they are to be played; unless motion is reduced, countLevel and changeTag
 * then go back to the old level and tag and, like revealGains, schedule the way forward. These
 * timers and the dismissal share one set, which stop() clears when a new payload comes or the
 * scope ends.
 */
import { onScopeDispose, reactive, watch } from 'vue'
import type { NamedKey } from '@/characters/life/data/bond-change'
import {
  bondTagChangeKind,
  bondToastDisplayMs,
  bondToastLevelSteps,
  isBondToastLevelUp,
  type BondToastPayload,
} from '@/characters/life/data/bond-toast-payload'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'

const FIRST_STEP_MS = 800
const LEVEL_MS = 240
const TAG_FADE_MS = 960
const TAG_SWAP_MS = 900
const ATTRIBUTE_MS = 220
const VOICE_MS = 550

interface Steps {
  level: number
  tag: NamedKey | null
  tagState: 'entering' | 'shown' | 'ghost'
  showsPoints: boolean
  shownAttributes: number
  showsVoice: boolean
}

/** What a card shows of its payload by now. A new payload starts anew. */
export function useBondToastSteps(payload: () => BondToastPayload, dismiss: () => void): Steps {
  const steps = reactive<Steps>({
    level: 1,
    tag: null,
    tagState: 'shown',
    showsPoints: false,
    shownAttributes: 0,
    showsVoice: false,
  })
  const timers = new Set<ReturnType<typeof setTimeout>>()
  let frame = 0

  const after = (ms: number, work: () => void) => void timers.add(setTimeout(work, ms))

  function stop(): void {
    timers.forEach(clearTimeout)
    timers.clear()
    cancelAnimationFrame(frame)
  }

  function enterTag(tag: NamedKey): void {
    steps.tag = tag
    steps.tagState = 'entering'
    // It has to be drawn small once before it can grow.
    frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => (steps.tagState = 'shown'))
    })
  }

  function countLevel(value: BondToastPayload): void {
    // From 3 to 5, the 3 stays until 800 ms, then 4 comes, and 5 at 1040 ms.
    steps.level = value.levelFrom ?? value.levelTo
    bondToastLevelSteps(value).forEach((level, index) =>
      after(FIRST_STEP_MS + index * LEVEL_MS, () => (steps.level = level)),
    )
  }

  function changeTag({ tag }: BondToastPayload, kind: ReturnType<typeof bondTagChangeKind>): void {
    if (!tag || !kind) return
    steps.tag = tag.from ?? tag.to
    steps.tagState = tag.from ? 'shown' : 'entering'
    // A swap shows the old tag until 960 ms, fades it, and brings the new one at 1860 ms. A vanish
    // ends with the ghost; an appear holds the new tag back as 'entering' until 800 ms.
    if (kind === 'appear') after(FIRST_STEP_MS, () => enterTag(tag.to!))
    else after(TAG_FADE_MS, () => (steps.tagState = 'ghost'))
    if (kind === 'swap') after(TAG_FADE_MS + TAG_SWAP_MS, () => enterTag(tag.to!))
  }

  function revealGains({ attributes }: BondToastPayload): void {
    after(FIRST_STEP_MS, () => (steps.showsPoints = true))
    attributes.forEach((_, index) =>
      after(FIRST_STEP_MS + index * ATTRIBUTE_MS, () => (steps.shownAttributes = index + 1)),
    )
    const lastAttribute = FIRST_STEP_MS + (attributes.length - 1) * ATTRIBUTE_MS
    // Three attributes come at 800, 1020 and 1240 ms and the voice at 1790; with none,
    // lastAttribute goes unused and the voice comes with the points at 800.
    after(attributes.length ? lastAttribute + VOICE_MS : FIRST_STEP_MS, () => (steps.showsVoice = true))
  }

  function start(value: BondToastPayload): void {
    stop()
    const { tag, attributes, bondXpDelta, levelTo } = value
    const isStill = prefersReducedMotion()
    // A delta of 0 still counts as a gain; null is what stands for no delta.
    const hasGains = bondXpDelta !== null || attributes.length > 0
    const kind = bondTagChangeKind(value)
    const showsAllGains = isStill || !hasGains
    Object.assign(steps, {
      level: levelTo,
      tag: tag?.to ?? tag?.from ?? null,
      tagState: kind === 'vanish' ? 'ghost' : 'shown',
      showsPoints: showsAllGains,
      shownAttributes: showsAllGains ? attributes.length : 0,
      showsVoice: showsAllGains,
    } satisfies Steps)
    if (!isStill) {
      if (isBondToastLevelUp(value)) countLevel(value)
      changeTag(value, kind)
      if (hasGains) revealGains(value)
    }
    // Counted from the start of this payload and also set when motion is reduced; stop() above has
    // removed the former dismissal.
    after(bondToastDisplayMs(value), dismiss)
  }

  watch(payload, start, { immediate: true })
  onScopeDispose(stop)
  return steps
}
