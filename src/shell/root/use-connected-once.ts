import { ref, watch } from 'vue'
import { notifyConnectionRecovered, useWs } from '@/core/root/session-lifecycle'

const connectedOnce = ref(false)
let watching = false

/** Whether the gateway has ever connected in this page's life. Every later connection is a recovery. */
export function useConnectedOnce() {
  if (!watching) {
    watching = true
    watch(useWs().state, (state, former) => {
      if (state !== 'connected') return
      if (connectedOnce.value && former !== 'connected') notifyConnectionRecovered()
      connectedOnce.value = true
    })
  }
  return connectedOnce
}
