import type { LoadOptions } from '@/ui/loading/use-load'
import { usePages, type Pages } from '@/ui/loading/use-pages'
import { X_PAGE_SIZE } from './data/x-api'
import type { XPost } from './data/x-records'

/** Posts come newest first; the next page begins before the last one's time. */
export function usePostPages(
  fetchBefore: (before?: string) => Promise<XPost[]>,
  options?: LoadOptions<readonly XPost[]>,
): Pages<XPost> {
  return usePages<XPost>(
    async (before) => {
      const items = await fetchBefore(before ?? undefined)
      return { items, next: items.length < X_PAGE_SIZE ? null : items[items.length - 1]?.createdAt }
    },
    ({ postId }) => postId,
    options,
  )
}
