import { friendcircleEvents } from './feed-events'
import { core } from './instances'

export function useFriendcircle() {
  return { ...core().friendcircle, ...friendcircleEvents }
}
