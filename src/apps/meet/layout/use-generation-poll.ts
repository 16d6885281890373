/*
 * Polls the generation status with growing pauses while the active session waits for a running
 * generation. A change of the polled id stops the timer and starts the pauses over; leaving the
 * page or the session also cancels the rechecks.
 */
import { onBeforeUnmount, watch } from 'vue'
import { useJianmian } from '@/core/root/use-jianmian'

/**
 * The waits are 8, 15 and then 30 seconds for each further attempt.
 */
const DELAYS_MS = [8000, 15_000, 30_000]

/** While somebody is acting, asks now and then whether they have finished: a command can get lost. */
export function useGenerationPoll(): void {
  const { state, actions } = useJianmian()
  let timer: ReturnType<typeof setTimeout> | undefined
  let attempt = 0

  const polledId = (): string | null => {
    const { sessionId, status, waitingForNpc, currentGeneration } = state.value
    return status === 'active' && waitingForNpc && currentGeneration.status === 'running' ? sessionId : null
  }

  function schedule(): void {
    // Names this turn. If `stop` ran during the request, the timer differs and the chain ends here
    // instead of running beside a new one.
    const own = (timer = setTimeout(
      async () => {
        await actions.refreshGenerationStatusSilently().catch(() => undefined) // the next turn asks again
        if (timer !== own) return
        attempt += 1
        schedule()
      },
      DELAYS_MS[Math.min(attempt, DELAYS_MS.length - 1)],
    ))
  }
  function stop(): void {
    clearTimeout(timer)
    timer = undefined
    attempt = 0
  }

  watch(
    polledId,
    (sessionId) => {
      stop()
      if (sessionId) schedule()
    },
    { immediate: true },
  )
  watch(
    () => state.value.sessionId,
    () => actions.cancelGenerationRechecks(),
  )
  onBeforeUnmount(() => {
    stop()
    actions.cancelGenerationRechecks()
  })
}
