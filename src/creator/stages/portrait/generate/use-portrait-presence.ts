/*
 * Tells the server at once when the pages open or close, repeats the open state every ten seconds,
 * and reports them closed on unmount.
 */
import { onBeforeUnmount, watch } from 'vue'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { createWriterPortraitPresenceSync, WRITER_PORTRAIT_PRESENCE_INTERVAL_MS } from './portrait-session'

/** While the user looks on, the server needn't notify them that a photo is ready. */
export function usePortraitPresence(isWatched: () => boolean): void {
  const { setWriterPortraitPresence } = useCharactersRest()
  const presence = createWriterPortraitPresenceSync(setWriterPortraitPresence)
  watch(isWatched, (isOpen) => void presence.sync(isOpen), { immediate: true })
  const repeating = setInterval(() => {
    if (isWatched()) void presence.sync(true)
  }, WRITER_PORTRAIT_PRESENCE_INTERVAL_MS)
  onBeforeUnmount(() => {
    clearInterval(repeating)
    // Must go before `retire`, after which `sync` sends nothing. Retiring then keeps this message
    // from being sent again under a higher number.
    void presence.sync(false)
    presence.retire()
  })
}
