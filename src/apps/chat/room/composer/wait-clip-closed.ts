import { isClipGone } from './accessory-geometry'
import { keyboardClosingDurationMs } from './accessory-timing'

/** Resolves when the panel below the composer is fully gone, however its transition ends. */
export async function waitAccessoryClipClosed(clipOf: () => HTMLElement | null): Promise<void> {
  await twoFrames()
  if (isClipGone(clipOf())) return
  const durationMs = keyboardClosingDurationMs()
  if (durationMs === 0) return twoFrames()

  await transitionEnd(clipOf(), durationMs)
  const deadline = performance.now() + Math.max(48, 0.35 * durationMs)
  while (performance.now() < deadline) {
    if (isClipGone(clipOf())) return
    await twoFrames()
  }
  if (!isClipGone(clipOf())) await transitionEnd(clipOf(), durationMs)
}

function transitionEnd(clip: HTMLElement | null, atMostMs: number): Promise<void> {
  return new Promise((resolve) => {
    const waiting = new AbortController()
    const timer = setTimeout(end, atMostMs)
    function end(): void {
      clearTimeout(timer)
      waiting.abort()
      resolve()
    }
    const onEnd = (event: TransitionEvent) => {
      if (event.target === clip && event.propertyName === 'max-height') end()
    }
    clip?.addEventListener('transitionend', onEnd, { signal: waiting.signal })
  })
}

/** Frames don't come to a page that is hidden; waiting for them must end all the same. */
async function twoFrames(): Promise<void> {
  for (let frame = 0; frame < 2; frame += 1) await nextFrame()
}

function nextFrame(): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, 100)
    requestAnimationFrame(() => {
      clearTimeout(timer)
      resolve()
    })
  })
}
