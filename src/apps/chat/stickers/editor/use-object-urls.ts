import { onBeforeUnmount } from 'vue'

/** Addresses for files that are shown; none outlives its page. */
export function useObjectUrls() {
  const urls = new Set<string>()
  let isGone = false

  function release(url: string | null | undefined): void {
    if (url && urls.delete(url)) URL.revokeObjectURL(url)
  }
  const releaseAll = (): void => urls.forEach(release)

  onBeforeUnmount(() => {
    isGone = true
    releaseAll()
  })

  return {
    make(file: Blob): string {
      const url = URL.createObjectURL(file)
      urls.add(url)
      return url
    },
    release,
    releaseAll,
    /** For work that ends after the page. */
    isGone: () => isGone,
  }
}

export type ObjectUrls = ReturnType<typeof useObjectUrls>
