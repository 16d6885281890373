import { defineAsyncComponent, type Component } from 'vue'
import { UNANSWERED_TEXTS } from '@/platform/call-outcome'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

const FIRST_PAUSE_MS = 2000
const LONGEST_PAUSE_MS = 60_000

export type PartLoader<T extends Component> = () => Promise<T | { default: T }>

interface PartOptions {
  /** Stands in its place until it is here. */
  loadingComponent?: Component
  /** So long it stays away before that. */
  delay?: number
  /** Each time that it couldn't be had. `tryNow` spares the rest of the pause. */
  onFailure?: (tryNow: () => void, attempts: number) => void
}

/**
 * A part of a page that is fetched when it is first needed. Without a line the page stands without it, and it is
 * tried again: after ever longer pauses, and as soon as the line is back.
 */
export function optionalPart<T extends Component>(
  loader: PartLoader<T>,
  { onFailure, ...whileAway }: PartOptions = {},
): T {
  return defineAsyncComponent<T>({
    loader,
    ...whileAway,
    // Else the whole page would wait for it.
    suspensible: false,
    onError(error, retry, _fail, attempts) {
      console.warn('[cw-part] not loaded yet', error)
      const tryNow = soon(retry, Math.min(FIRST_PAUSE_MS * 2 ** (attempts - 1), LONGEST_PAUSE_MS))
      onFailure?.(tryNow, attempts)
    },
  })
}

/** The same for what the user has just asked for, such as a sheet: they are told that it has to wait. */
export function askedPart<T extends Component>(loader: PartLoader<T>): T {
  return optionalPart(loader, {
    onFailure: (_tryNow, attempts) => void (attempts === 1 && showCwGlobalToast(UNANSWERED_TEXTS.offline)),
  })
}

function soon(run: () => void, ms: number): () => void {
  const timer = setTimeout(runNow, ms)
  window.addEventListener('online', runNow)
  function runNow(): void {
    clearTimeout(timer)
    window.removeEventListener('online', runNow)
    run()
  }
  return runNow
}
