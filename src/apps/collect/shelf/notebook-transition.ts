import { prefersReducedMotion } from '@/platform/display/reduced-motion'

export interface NotebookTransition {
  /** Settles when the transition is over, however it ended. */
  finished: Promise<void>
  cancel(): void
}

interface Motion {
  keyframes: Keyframe[]
  durationMs: number
  easing: string
  /** The page changes in the middle of the motion. */
  navigateAtMs: number
}

const OPENING: Motion = {
  keyframes: [
    { transform: 'translateY(1px) scale(0.985)', opacity: 0.96 },
    { transform: 'translateY(-2px) scale(1.025)', opacity: 1 },
  ],
  durationMs: 220,
  easing: 'cubic-bezier(0.18, 0.76, 0.2, 1)',
  navigateAtMs: 105,
}
const CLOSING: Motion = {
  keyframes: [
    { transform: 'translateY(0)', opacity: 1 },
    { transform: 'translateY(4px)', opacity: 0 },
  ],
  durationMs: 160,
  easing: 'cubic-bezier(0.4, 0, 0.8, 0.4)',
  navigateAtMs: 70,
}
/** An animation that never reports its end is over then. */
const GRACE_MS = 80

let running: NotebookTransition | null = null

/** Lifts a cover off the shelf while its notebook opens. */
export function openNotebookTransition(given: {
  folderId: string
  source: HTMLElement
  target: HTMLElement
  navigate: () => void
}): NotebookTransition {
  return play(OPENING, given.source, given.navigate)
}

/** Lets what is open sink away while the shelf comes back. */
export function closeNotebookTransition(given: {
  source: HTMLElement
  navigate: () => void
}): NotebookTransition {
  return play(CLOSING, given.source, given.navigate)
}

export function cancelNotebookTransition(): void {
  running?.cancel()
}

function play(motion: Motion, source: HTMLElement, navigate: () => void): NotebookTransition {
  cancelNotebookTransition()
  const animation = animate(motion, source)
  if (!animation) {
    navigate()
    return { finished: Promise.resolve(), cancel: () => undefined }
  }

  let isOver = false
  let hasNavigated = false
  let settle: () => void = () => undefined
  const navigateOnce = () => {
    if (!hasNavigated) navigate()
    hasNavigated = true
  }
  const navigating = setTimeout(navigateOnce, motion.navigateAtMs)
  const ending = setTimeout(() => end(), motion.durationMs + GRACE_MS)
  const transition: NotebookTransition = {
    finished: new Promise((resolve) => (settle = resolve)),
    cancel: () => end(true),
  }
  running = transition

  function end(isCancelled = false): void {
    if (isOver) return
    isOver = true
    clearTimeout(navigating)
    clearTimeout(ending)
    if (!isCancelled) navigateOnce()
    animation?.cancel()
    if (running === transition) running = null
    settle()
  }
  // Cancelling an animation rejects its promise.
  animation.finished.then(() => end()).catch(() => undefined)
  return transition
}

function animate({ keyframes, durationMs, easing }: Motion, source: HTMLElement): Animation | null {
  if (prefersReducedMotion() || typeof source.animate !== 'function') return null
  try {
    return source.animate(keyframes, { duration: durationMs, easing, fill: 'forwards' })
  } catch {
    return null // the page then changes without it
  }
}
