import { xFeedEvents } from './feed-events'

export function useVeridezi() {
  return { ...xFeedEvents }
}
