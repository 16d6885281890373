/*
 * Follows one chat photo from generation through loading to display. The stage is derived from
 * what `read` returns; when it goes from 'generating' to 'photo', a covered load begins, and a
 * successful measurement of the image element ends it and calls `onLoaded`. While something is in
 * progress, an interval moves the ring and repeats the measurement, and a watchdog limits the
 * load. Measured boxes go into a module-wide map that all callers share.
 */
import { computed, nextTick, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { trimmedText } from '@/platform/read-values'
import { npcImageProgressPercent, progressRingArcAngles } from '@/ui/media/generation-progress'
import { useTimer } from '@/ui/preview/use-timer'
import type { ChatBubbleMessage } from '../../data/rules/bubble-blocks'
import { npcImageBoxSize, type NpcImageBox } from './npc-image-box'
import { isCharacterPhoto, npcImageStage } from './npc-image-rules'
import { npcImageProgressStartMs } from './npc-image-start'

const LOAD_TIMEOUT_MS = 60_000
const TICK_MS = 250

/** By address: a photo that scrolls back into view has its size before it has loaded. */
const knownBoxes = new Map<string, NpcImageBox>()

export interface NpcPhotoInput {
  msg: ChatBubbleMessage
  /** A request to send the photo again is on its way. */
  isPending: boolean
  now: number
}

/** A photo from the moment it is taken until it stands in its bubble. */
export function useNpcPhoto(
  imageRef: Readonly<Ref<HTMLImageElement | null>>,
  read: () => NpcPhotoInput,
  onLoaded: () => void,
) {
  /** The picture is there and loads under its cover. */
  const isAwaitingLoad = ref(false)
  const hasFailed = ref(false)
  /** Another key makes another element, which loads the picture again. */
  const reloadKey = ref(0)
  const percent = ref(npcImageProgressPercent(0))
  const watchdog = useTimer()

  const url = computed(() => trimmedText(read().msg.metadata?.imageUrl))
  const box = shallowRef(knownBoxes.get(url.value) ?? null)
  const isTaken = computed(() => isCharacterPhoto(read().msg))
  const stage = computed(() => {
    const { msg, isPending, now } = read()
    return npcImageStage(msg, { pending: isPending, now })
  })
  const isGenerating = computed(() => stage.value === 'generating')
  // A failure ends this state too; otherwise the ticker would go on for a photo that never gets a
  // size.
  const isUnmeasured = computed(() => isTaken.value && url.value !== '' && !box.value && !hasFailed.value)
  const isProgressing = computed(() => isGenerating.value || isAwaitingLoad.value || isUnmeasured.value)

  function measure(): boolean {
    const image = imageRef.value
    // A broken image also counts as complete, so only a natural width above 0 proves that there is
    // a picture.
    if (!image?.complete || image.naturalWidth <= 0) return false
    if (!isTaken.value) return true
    box.value = npcImageBoxSize(image.naturalWidth, image.naturalHeight)
    if (box.value) knownBoxes.set(url.value, box.value)
    return box.value !== null
  }

  function checkLoad(): void {
    // Measuring comes first because it also fills the box of a photo that isn't awaited. The flag
    // is cleared before `onLoaded`, so later ticks don't call it again.
    if (!measure() || !isAwaitingLoad.value) return
    isAwaitingLoad.value = false
    watchdog.stop()
    onLoaded()
  }

  function fail(): void {
    watchdog.stop()
    isAwaitingLoad.value = false
    hasFailed.value = true
  }

  function startWatchdog(): void {
    watchdog.start(LOAD_TIMEOUT_MS, () => {
      // One last measurement may still succeed. After it, a photo that is being generated and not
      // awaited is left alone.
      checkLoad()
      if (isAwaitingLoad.value || (isUnmeasured.value && !isGenerating.value)) fail()
    })
  }

  function awaitLoad(): void {
    box.value = null
    hasFailed.value = false
    isAwaitingLoad.value = true
    startWatchdog()
    // The check waits for the DOM update, so that it sees the element rendered for the new state.
    void nextTick(checkLoad)
  }

  function reset(): void {
    watchdog.stop()
    box.value = null
    isAwaitingLoad.value = false
    hasFailed.value = false
  }

  // Another message, or a stage other than 'photo', drops the load state. A message that is a
  // photo from the start gets no cover: it counts as unmeasured until its size is known.
  watch([() => read().msg.id, stage], ([id, now], [idBefore, before]) => {
    if (id !== idBefore || now !== 'photo') reset()
    else if (before === 'generating' && isTaken.value) awaitLoad()
  })
  watch(url, () => {
    box.value = null
    hasFailed.value = false
    void nextTick(checkLoad)
  })

  let ticker: ReturnType<typeof setInterval> | undefined
  function tick(startedAt: number): void {
    const { msg, isPending } = read()
    const start = npcImageProgressStartMs(msg.metadata, msg.createdAt, isPending) ?? startedAt
    percent.value = npcImageProgressPercent(Date.now() - start)
    checkLoad()
  }
  watch(
    isProgressing,
    (isOn) => {
      clearInterval(ticker)
      if (!isOn) return watchdog.stop()
      const startedAt = Date.now()
      // `awaitLoad` starts its own watchdog and generation has no limit here, so only a photo that
      // is merely unmeasured needs one.
      if (!isGenerating.value && !isAwaitingLoad.value) startWatchdog()
      // The first tick runs at once, so the ring doesn't show an old value for the first 250 ms.
      tick(startedAt)
      ticker = setInterval(tick, TICK_MS, startedAt)
    },
    { immediate: true },
  )
  onScopeDispose(() => clearInterval(ticker))

  return {
    url,
    box,
    reloadKey,
    hasFailed,
    isTaken,
    /** Nothing to see and nothing to tap yet. */
    isBusy: computed(() => isGenerating.value || isAwaitingLoad.value),
    isGenerating,
    arcs: computed(() => progressRingArcAngles(percent.value)),
    onLoad: checkLoad,
    onError: fail,
    reload(): void {
      reloadKey.value += 1
      awaitLoad()
    },
  }
}
