/*
 * Decides which rows are rendered and where the view stands when rows come, grow or go. A change
 * of the messages runs through takeChange, which jumps to the end, holds a row in its place or
 * just adjusts the window. Scroll events run through the intent, then checkBottom and checkTop,
 * which move the window or ask for older lines. followLatest links both paths: moves back by the
 * reader turn it off, and reaching the end by hand, a placement at the tail or a caller turns it
 * on.
 */
import { computed, nextTick, onMounted, readonly, ref, shallowRef, watch, type Ref } from 'vue'
import type { MeetMessageRow } from '../data/meet-rows'
import {
  advanceStageWindow,
  clampStageWindow,
  isStageWindowReplaced,
  pinStageWindow,
  resetStageWindow,
  STAGE_DOM_CAP,
  STAGE_STEP_ROWS,
  stageFollowAdjustment,
  stageScrollPolicy,
  type StageWindow,
} from './stage-window'
import { useScrollIntent } from './use-scroll-intent'

const GROW_WITHIN_PX = 72
const OLDER_WITHIN_PX = 280
const BOTTOM_WITHIN_PX = 96

export interface FollowTailOptions {
  force?: boolean
  behavior?: ScrollBehavior
  activateFollow?: boolean
}

interface StageScrollInput {
  container: Readonly<Ref<HTMLElement | null>>
  messages: () => readonly MeetMessageRow[]
  sessionId: () => string | null
  /** The render key of the line being typed, if one is shown. */
  previewKey: () => string | null
  canLoadOlder: () => boolean
  loadOlder(): void
}

const frame = (): Promise<void> => new Promise((resolve) => requestAnimationFrame(() => resolve()))

/** Keeps the newest line in view until the reader looks back, and few rows in the document. */
export function useStageScroll(input: StageScrollInput) {
  const { container, messages, sessionId, previewKey } = input
  const shown = shallowRef<StageWindow>(resetStageWindow(messages().length))
  const followLatest = ref(true)
  /** Rows appear without moving while the window moves. */
  const isStill = ref(false)
  let stillEpoch = 0
  // Raised by each jump or placement, so that a followGrowth still waiting gives up its outdated
  // measure.
  let epoch = 0
  // Holds back a second shift until the first has put its anchor row back.
  let isShifting = false
  let isPlacing = false
  let isDeltaPending = false
  let lastCount = messages().length
  let lastKey = messages().at(-1)?.renderKey ?? ''
  // The key of the latest preview, by which takeChange knows the row that takes its place.
  let lastPreviewKey: string | null = null

  const visibleRows = computed(() => {
    const rows = messages()
    const start = Math.max(0, Math.min(shown.value.startIndex, rows.length))
    return rows.slice(start, start + Math.max(1, Math.min(shown.value.windowSize, STAGE_DOM_CAP)))
  })
  const reachesEnd = computed(() => shown.value.startIndex + shown.value.windowSize >= messages().length)

  async function withoutMotion(work: () => Promise<void>): Promise<void> {
    // Runs may overlap; only the latest one may end the stillness, or rows would move in the
    // middle of a later run.
    const own = ++stillEpoch
    isStill.value = true
    try {
      await work()
      // The first frame callback runs before the new layout is painted, the second after it.
      await frame()
      await frame()
    } finally {
      if (own === stillEpoch) isStill.value = false
    }
  }

  function toBottom(behavior: ScrollBehavior = 'auto'): void {
    container.value?.scrollTo({ top: container.value.scrollHeight, behavior })
  }

  async function snapToBottom(): Promise<void> {
    await withoutMotion(async () => {
      await nextTick()
      toBottom()
    })
    // Rows may have grown during those frames. The reader may also have turned back, and then the
    // view is left alone.
    if (followLatest.value) toBottom()
  }

  function cancelDelta(): void {
    epoch += 1
    isDeltaPending = false
  }

  function jumpToBottom(): void {
    cancelDelta()
    shown.value = pinStageWindow(shown.value, messages().length)
    void snapToBottom()
  }

  function placeAtTail(): void {
    cancelDelta()
    followLatest.value = true
    shown.value = resetStageWindow(messages().length)
    void snapToBottom()
  }

  function placeAtTailSoon(): void {
    // The mount, a new session and its first rows can all ask within one tick; one placement
    // serves them all.
    if (isPlacing) return
    isPlacing = true
    void nextTick(() => {
      isPlacing = false
      placeAtTail()
    })
  }

  /** The last row has grown where it stands: the view moves on by as much. */
  async function followGrowth(): Promise<void> {
    // One measure under way is enough: its difference will also contain what grows until it is
    // taken.
    if (!followLatest.value || isPlacing || isDeltaPending || !container.value) return
    const own = epoch
    // Read before the document is updated. If it goes from 1200 to 1230, the view moves on by 30.
    const { scrollHeight } = container.value
    const { startIndex } = shown.value
    isDeltaPending = true
    await nextTick()
    await frame()
    if (own !== epoch || !isDeltaPending) return
    isDeltaPending = false
    if (!container.value) return
    // With another first row the two heights can't be compared, so the view goes to the end
    // instead.
    if (startIndex === shown.value.startIndex) {
      container.value.scrollTop += container.value.scrollHeight - scrollHeight
    } else toBottom()
  }

  const elementOf = (key: string | undefined): HTMLElement | undefined =>
    [...(container.value?.querySelectorAll<HTMLElement>('[data-jm-key]') ?? [])].find(
      ({ dataset }) => dataset.jmKey === key,
    )

  /** Moves the window without moving what the reader sees. */
  async function moveAnchored(
    change: () => void,
    key = visibleRows.value[0]?.renderKey,
    release = () => undefined as void,
  ): Promise<void> {
    const view = container.value
    // Where the anchor row stands in the view. At offset 40 with scrollTop 0 the distance is 40;
    // if the rows put before it move it to 3240, scrollTop becomes 3200 and the row stays in
    // place.
    const distance = (elementOf(key)?.offsetTop ?? 0) - (view?.scrollTop ?? 0)
    try {
      await withoutMotion(async () => {
        change()
        shown.value = clampStageWindow(shown.value, messages().length)
        await nextTick()
        const anchor = elementOf(key)
        // An anchor that is no longer rendered leaves the scroll position as it is.
        if (anchor && view) view.scrollTop = Math.max(0, anchor.offsetTop - distance)
      })
    } finally {
      release()
    }
  }

  function shift(change: () => void, key?: string): void {
    isShifting = true
    void moveAnchored(change, key, () => void (isShifting = false))
  }

  function takeChange(before: readonly MeetMessageRow[], now: readonly MeetMessageRow[]): void {
    const count = before.length || lastCount
    const firstKey = now[0]?.renderKey
    const newLastKey = now.at(-1)?.renderKey ?? ''
    // The last row is still the same slot: either it took over the key of the preview, or both the
    // count and the last key are unchanged.
    const isMorph =
      (lastPreviewKey !== null && newLastKey === lastPreviewKey) ||
      (count > 0 && now.length === count && newLastKey !== '' && newLastKey === lastKey)
    // Older rows came in front: there are more rows, with the same last key but another first one.
    const isPrepend =
      now.length > count && newLastKey === lastKey && firstKey !== before[0]?.renderKey && count > 0

    if (!now.length) shown.value = resetStageWindow(0)
    else if (isPrepend && followLatest.value) jumpToBottom()
    else if (isPrepend) {
      // With 20 rows added, a start of 100 becomes 120 and shows the same lines. The new ones stay
      // outside the window until checkTop lets them in.
      const added = now.length - count
      const { startIndex, windowSize } = shown.value
      const key = before[Math.min(startIndex, before.length - 1)]?.renderKey
      void moveAnchored(() => (shown.value = { startIndex: startIndex + added, windowSize }), key)
    } else followChange(before, now, count, isMorph)

    // Set last, since the tests above compare with the former values.
    lastCount = now.length
    lastKey = newLastKey
    lastPreviewKey = previewKey()
  }

  function followChange(
    before: readonly MeetMessageRow[],
    now: readonly MeetMessageRow[],
    count: number,
    sameSlotMorph: boolean,
  ): void {
    const { startIndex, windowSize } = shown.value
    const policy = stageScrollPolicy({
      flushWithPrevEnd: startIndex + windowSize >= count,
      windowSize,
      domCap: STAGE_DOM_CAP,
      isInitialBatch: count === 0,
      followLatest: followLatest.value,
      windowReplaced: isStageWindowReplaced(before, now),
    })
    if (policy === 'place_tail') placeAtTailSoon()
    else if (policy === 'pin_tail') {
      // Pinned before the comparison, because a start that has moved rules out following by height
      // alone.
      shown.value = pinStageWindow(shown.value, now.length)
      const windowStartChanged = startIndex !== shown.value.startIndex
      const adjustment = stageFollowAdjustment({ followLatest: true, windowStartChanged, sameSlotMorph })
      if (adjustment === 'height_delta') void followGrowth()
      else jumpToBottom()
    } else {
      // With 120 of 120 rows shown, a new one makes the size 121. A window that ended earlier
      // keeps its size.
      const size = policy === 'expand' ? Math.min(STAGE_DOM_CAP, now.length - startIndex) : windowSize
      shown.value = clampStageWindow({ startIndex, windowSize: size }, now.length)
    }
  }

  function isStickToBottom(): boolean {
    const view = container.value
    return !view || view.scrollHeight - view.scrollTop - view.clientHeight <= BOTTOM_WITHIN_PX
  }

  function checkBottom(): void {
    // Without the reader's own scrolling nothing happens here, or the page's scrolls would turn
    // following on by themselves.
    if (!intent.exists() || !isStickToBottom()) return
    if (reachesEnd.value) {
      followLatest.value = true
      return
    }
    const next = advanceStageWindow({ ...shown.value, messageCount: messages().length })
    // The step drops rows at the top, so the last visible row is the anchor; the first may be gone
    // afterwards.
    if (next && !isShifting) shift(() => (shown.value = next), visibleRows.value.at(-1)?.renderKey)
  }

  function checkOlder(): void {
    const isNearTop = (container.value?.scrollTop ?? 0) <= OLDER_WITHIN_PX
    if (shown.value.startIndex === 0 && isNearTop && input.canLoadOlder()) input.loadOlder()
  }

  function checkTop(): void {
    const { startIndex, windowSize } = shown.value
    if (!startIndex) return checkOlder()
    if (isShifting || (container.value?.scrollTop ?? 0) > GROW_WITHIN_PX) return
    // From start 150 the window goes to 70, then to 0. Once the size is at the cap, as many rows
    // leave at the end.
    const step = Math.min(STAGE_STEP_ROWS, startIndex)
    shift(() => {
      const size = Math.min(STAGE_DOM_CAP, windowSize + step)
      shown.value = { startIndex: startIndex - step, windowSize: size }
    })
    // shift makes its change before its first wait, so the window already starts at 0 here and
    // older lines can be asked for in the same event.
    if (startIndex === step) checkOlder()
  }

  const intent = useScrollIntent({
    onBack: () => void (followLatest.value = false),
    // The wheel event comes before the offset has changed, so the check waits for a frame.
    onForwardWheel: () => requestAnimationFrame(checkBottom),
  })

  watch(messages, (now, before) => takeChange(before, now))
  watch(previewKey, () => {
    // A preview that ends keeps its key here, so that the row replacing it is still recognised.
    lastPreviewKey = previewKey() ?? lastPreviewKey
    void followGrowth()
  })
  watch(sessionId, () => {
    // The last row of the former session must not pass for the same slot in the new one.
    lastCount = 0
    lastKey = ''
    placeAtTailSoon()
  })
  onMounted(placeAtTailSoon)

  return {
    visibleRows,
    reachesEnd,
    isStill,
    followGrowth,
    isFollowing: readonly(followLatest),
    listeners: intent.on,
    onScroll(): void {
      // Noted first: a bar dragged back turns following off before checkBottom can turn it on
      // again near the end.
      intent.noteOffset(container.value?.scrollTop ?? 0)
      checkBottom()
      checkTop()
    },
    placeAtTail,
    async followTail({ force, behavior = 'auto', activateFollow }: FollowTailOptions = {}): Promise<void> {
      if (activateFollow) followLatest.value = true
      // force scrolls even for a reader who has looked back, yet leaves following off unless
      // activateFollow is set as well.
      if (!force && !followLatest.value) return
      shown.value = pinStageWindow(shown.value, messages().length)
      // The pinned rows have to be rendered and laid out before the height of the end is known.
      await nextTick()
      await frame()
      await frame()
      toBottom(behavior)
    },
    activateFollowLatest: () => void (followLatest.value = true),
    isFollowingLatest: (): boolean => followLatest.value,
    isStickToBottom,
  }
}
