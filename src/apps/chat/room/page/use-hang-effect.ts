/*
 * Takes a pending picture from the shared chat state, shows it if it belongs to the open
 * conversation, and consumes it either way. The caller ends the effect.
 */
import { shallowRef, watch, type Ref } from 'vue'
import { resolveFxAssetUrl } from '@/core/fx/fx-assets'
import { useWechat } from '@/core/root/use-wechat'

export interface HangEffect {
  src: string
  playId: string
  hangMs: number
}

/** Pictures that the server hangs into the chat for a moment. Each plays once, and only in its own chat. */
export function useHangEffect(conversationId: Readonly<Ref<string>>) {
  const wechat = useWechat()
  const effect = shallowRef<HangEffect | null>(null)
  const played = new Set<string>()

  // Stands before the next watcher, so that it can't wipe a picture which that one has just set
  // for the newly opened chat.
  watch(conversationId, () => (effect.value = null))
  watch(
    [() => wechat.state.value.hangFx, conversationId],
    ([pending, id]) => {
      if (!pending) return
      const { playId, hangMs, assetUrl, conversationLocalId } = pending
      const isHere = conversationLocalId === id
      if (isHere && played.has(playId)) return
      // Without an address nothing is shown or marked as played, yet the picture is still consumed
      // below.
      const src = isHere ? resolveFxAssetUrl(assetUrl) : ''
      if (src) {
        played.add(playId)
        effect.value = { src, playId, hangMs }
      }
      wechat.consumeHangFx()
    },
    { immediate: true },
  )

  return { effect, end: () => void (effect.value = null) }
}
