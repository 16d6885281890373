import type { WriterPortraitLenses } from '@/characters/data/writer-portraits'

const copyOf = ({ lenses, userLenses, traits }: WriterPortraitLenses): WriterPortraitLenses => ({
  lenses: [...lenses],
  userLenses: [...userLenses],
  traits: [...traits],
})

/** The lenses of one user for as long as the app runs. Of several loads the one begun last wins. */
export function createWriterPortraitLensCache(preload: (url: string) => void = preloadImage) {
  let owner = ''
  let kept: WriterPortraitLenses | null = null
  let lastSeq = 0
  let appliedSeq = 0
  const preloaded = new Set<string>()

  const reserve = (userId: string): number => (userId ? (lastSeq += 1) : 0)

  function commit(userId: string, list: WriterPortraitLenses, seq: number): boolean {
    if (!userId || seq < 1 || seq <= appliedSeq) return false
    appliedSeq = seq
    owner = userId
    kept = copyOf(list)
    for (const { sampleImageUrl } of [...list.lenses, ...list.userLenses]) {
      const url = sampleImageUrl.trim()
      if (!/^https?:\/\//i.test(url) || preloaded.has(url)) continue
      preloaded.add(url)
      preload(url)
    }
    return true
  }

  return {
    reserve,
    commit,
    read: (userId: string) => (userId && owner === userId && kept ? copyOf(kept) : null),
    write: (userId: string, list: WriterPortraitLenses): boolean => commit(userId, list, reserve(userId)),
    async prefetch(userId: string, load: () => Promise<WriterPortraitLenses>): Promise<void> {
      const seq = reserve(userId)
      if (!seq) return
      // The page loads the list again and says it then.
      const list = await load().catch(() => null)
      if (list) commit(userId, list, seq)
    },
  }
}

export const writerPortraitLensCache = createWriterPortraitLensCache()

/** A browser may drop a picture that nothing refers to before it is there. */
const loading = new Set<HTMLImageElement>()

function preloadImage(url: string): void {
  const image = new Image()
  loading.add(image)
  image.onload = image.onerror = () => loading.delete(image)
  image.src = url
}
