/** Where nothing is drawn although the page counts as visible. A slow phone is busy for half of it. */
const LIMIT_MS = 1000

/** Once the screen shows what stands on the page now. What nobody waits for then begins, such as asking the server. */
export function frameDrawn(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve))
    setTimeout(resolve, document.visibilityState === 'hidden' ? 0 : LIMIT_MS)
  })
}
