/*
 * Fetches a character's next tick and keeps a clock value moving towards it while the view is
 * active and the page visible. load stores the state and hands over to schedule, which sets one
 * timer at a time: a long sleep, a short step or the reload when due. The controller in running
 * identifies the current request, so anything that was stopped or replaced loses its right to
 * write.
 */
import { computed, onScopeDispose, readonly, ref, shallowRef, watch } from 'vue'
import { CharacterLivingNextTickError } from '@/characters/data/living-next-tick'
import { isPageVisible, onPageVisibilityChange } from '@/core/gateway/page-visibility'
import { getCharacterProactiveBehaviorEnabled } from '@/core/root/character-proactive-behavior'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { classifyLivingNextTick, TICK_WINDOW_MS, type ProactiveTickState } from './proactive-tick'

const DUE_RELOAD_MS = 2000
const STEP_MS = 1000
/**
 * setTimeout keeps its delay as a signed 32-bit number, and a longer one would fire almost at
 * once. Sleeps beyond about 24.8 days are therefore split, with schedule measuring again after
 * each part.
 */
const LONGEST_TIMER_MS = 2 ** 31 - 1

/** Counts down to what a character will do next, as long as somebody looks. */
export function useProactiveTick(characterId: () => string, active: () => boolean) {
  const rest = useCharactersRest()
  const state = shallowRef<ProactiveTickState>({ kind: 'loading' })
  const isFetching = ref(false)
  const now = ref(Date.now())
  /** The moment that has passed and was asked about already. */
  const dueMark = ref<number | null>(null)
  const isVisible = ref(isPageVisible())
  const isActive = computed(() => active() && isVisible.value)
  let timer: ReturnType<typeof setTimeout> | undefined
  let running: AbortController | null = null

  async function load(reason: 'open' | 'manual' | 'due'): Promise<void> {
    if (!isActive.value || running) return
    clearTimeout(timer)
    // A manual or due reload leaves a running countdown on show instead of flashing the loading
    // text.
    if (reason === 'open' || state.value.kind !== 'scheduled') state.value = { kind: 'loading' }
    const own = new AbortController()
    running = own
    isFetching.value = true
    const found = await read(reason !== 'due', own.signal).catch(stateOfFailure)
    // stop has cleared running, or a newer load has replaced it, so this late answer, or the error
    // from its abort, is dropped.
    if (running !== own) return
    state.value = found
    // Must be cleared before schedule, which sets no timer while a request is running.
    running = null
    isFetching.value = false
    schedule()
  }

  async function read(checksBehavior: boolean, signal: AbortSignal): Promise<ProactiveTickState> {
    const id = characterId()
    if (checksBehavior && !(await getCharacterProactiveBehaviorEnabled(id, signal))) {
      return { kind: 'disabled' }
    }
    return classifyLivingNextTick(await rest.getLivingNextTick(id, signal))
  }

  function schedule(): void {
    clearTimeout(timer)
    if (!isActive.value || running || state.value.kind !== 'scheduled') return
    const { nextTickMs } = state.value
    now.value = Date.now()
    const remaining = nextTickMs - now.value
    if (remaining > TICK_WINDOW_MS) {
      timer = setTimeout(schedule, Math.min(remaining - TICK_WINDOW_MS, LONGEST_TIMER_MS))
    } else if (remaining > 0) {
      // The last step shrinks to fit: with 400 ms left it waits 400 ms, not a full second.
      timer = setTimeout(schedule, Math.max(1, Math.min(STEP_MS, remaining)))
    } else if (dueMark.value !== nextTickMs) {
      // Marks the moment before asking again. If the server still names the same one, dueMark
      // matches and no further timer is set, which prevents an endless reload every two seconds.
      timer = setTimeout(() => {
        dueMark.value = nextTickMs
        void load('due')
      }, DUE_RELOAD_MS)
    }
  }

  function stop(): void {
    clearTimeout(timer)
    running?.abort()
    running = null
    isFetching.value = false
  }

  watch(
    [isActive, characterId],
    ([isOn]) => {
      // Also releases running, without which load('open') would return early when the character
      // changes during a request.
      stop()
      if (isOn) void load('open')
    },
    { immediate: true },
  )
  const unsubscribe = onPageVisibilityChange((visible) => (isVisible.value = visible))
  onScopeDispose(() => {
    stop()
    unsubscribe()
  })

  return {
    state,
    now: readonly(now),
    dueMark: readonly(dueMark),
    isFetching: readonly(isFetching),
    isActive,
    reload: () => load('manual'),
  }
}

function stateOfFailure(error: unknown): ProactiveTickState {
  // Both the status and the code must match; a 404 with another code counts as a passing failure.
  const isGone =
    error instanceof CharacterLivingNextTickError && error.statusCode === 404 && error.code === 'not_found'
  return { kind: isGone ? 'character-missing' : 'unavailable' }
}
