import { shallowRef, watch } from 'vue'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { rememberPlace } from '@/ui/friends/friend-navigation'

/** Closes a page that has done its work: at once, or when the user comes back to it from another page. */
export function useLeaveWhenDone(): { rememberPage: () => () => void } {
  const { goBack } = useShellNavigation()
  const isHere = shallowRef<() => boolean>(() => false)
  watch(
    () => isHere.value(),
    (here) => here && goBack(),
  )
  return {
    rememberPage() {
      const isStillHere = rememberPlace()
      return () => void (isHere.value = isStillHere)
    },
  }
}
