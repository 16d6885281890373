/*
 * Gives screens the x feed's events together with five submit actions, which work on the core's
 * signal.
 */
import { FeedActions } from '@/apps/feeds/x/data/feed-actions'
import { xFeedEvents } from './feed-events'
import { core } from './instances'

export function useVeridezi() {
  // Made anew on each call, so it takes the signal that the core has at that moment.
  const actions = new FeedActions(core().signal)
  return {
    ...xFeedEvents,
    submitPostGenerate: actions.submitPostGenerate.bind(actions),
    submitTrendingGenerate: actions.submitTrendingGenerate.bind(actions),
    submitSearch: actions.submitSearch.bind(actions),
    submitTopicPosts: actions.submitTopicPosts.bind(actions),
    submitCommentGenerate: actions.submitCommentGenerate.bind(actions),
  }
}
