/*
 * Opens the composer inside a page element and ties it to the Vue scope. People and composer
 * modules load together, then the element is filled and the composer mounted with options built
 * from both. One abort signal runs through photo making and reference replacement, and leaving the
 * scope fires it before the mount is disposed.
 */
import { nextTick, onScopeDispose, type Ref } from 'vue'
import type { CoupleSelfieMount, CoupleSelfieMountOptions, HistoryPhoto } from '@/pose/composer/mount-types'
import type { Both } from '@/pose/engine/figures/person'
import { useLoad } from '@/ui/loading/use-load'
import { createPhotoSource } from './jobs/create-photo-source'
import type { CouplePlace } from './jobs/couple-selfie-api'
import { DEFAULT_MASK_COLOR, DEFAULT_PEER_COLOR, HOST_COLOR_SWATCHES } from './people/host-colors'
import { loadCouple, type CouplePerson } from './people/load-couple'
import { replaceReference } from './people/reference-slot'

interface CoupleComposerOptions {
  place: CouplePlace
  root: Readonly<Ref<HTMLElement | null>>
  onBack(): void
  showPhotos(id: string, photos: readonly HistoryPhoto[]): void
}

/**
 * Imported on demand, so the composer's modules are fetched only when a load asks for them.
 */
const loadComposer = () =>
  Promise.all([
    import('@/pose/composer/mount-couple-selfie'),
    import('@/pose/composer/page/fill-couple-selfie-root'),
    import('@/pose/composer/page/coupleselfie'),
  ])

/** The composer on this page: its people, its photos, and its end together with the page. */
export function useCoupleComposer({ place, root, onBack, showPhotos }: CoupleComposerOptions) {
  const page = new AbortController()
  const { signal } = page
  const source = createPhotoSource({ place, signal, showPhotos })
  let mounted: CoupleSelfieMount | undefined
  // The tail of the queue of replacements, already settled at the start so that the first one
  // begins without waiting.
  let lastReplacement: Promise<unknown> = Promise.resolve()

  function optionsFor({ A, B }: Both<CouplePerson>): CoupleSelfieMountOptions {
    return {
      maskName: A.name,
      peerName: B.name,
      heightA: A.height,
      heightB: B.height,
      maskGender: A.gender,
      peerGender: B.gender,
      colorA: DEFAULT_MASK_COLOR,
      colorB: DEFAULT_PEER_COLOR,
      colorSwatches: HOST_COLOR_SWATCHES,
      refAUrl: A.slot.url,
      refBUrl: B.slot.url,
      lockRefs: true,
      qualityTier: 'medium',
      framing: { fov: 36, fitMargin: 1.4 },
      shotFromScreen: true,
      onBack,
      /** One after the other: each begins with the list that the one before has left. */
      onPickRef(who, file) {
        const replace = () => replaceReference({ A, B }[who].slot, file, signal)
        // Passed for both outcomes, so a failed replacement doesn't block the next. Side by side,
        // two would merge into the same old key list and the later save would drop the other's
        // photo.
        const replacement = lastReplacement.then(replace, replace)
        lastReplacement = replacement
        return replacement
      },
      ...source,
    }
  }

  const composer = useLoad(
    async (latest) => {
      const { maskCharacterId, peerCharacterId } = place
      const [couple, modules] = await Promise.all([
        loadCouple(maskCharacterId, peerCharacterId),
        loadComposer().catch(failToOpen),
      ])
      // Gives Vue a turn to render, so that the root ref can point to its element.
      await nextTick()
      const element = root.value
      // The awaits above take time, in which the load may have been aborted or the element
      // removed.
      if (latest.aborted || !element) return failToOpen('the page is gone')
      const [{ mountCoupleSelfie }, { fillCoupleSelfieRoot }, { default: pageText }] = modules
      try {
        fillCoupleSelfieRoot(element, pageText)
        const mount = mountCoupleSelfie(element, optionsFor(couple))
        // Kept outside the load so that the scope's end can dispose of it.
        mounted = mount
        return { back: mount.back, peerName: couple.B.name }
      } catch (error) {
        // Filling or mounting may have stopped halfway; the element is emptied so that no partial
        // page stays behind.
        element.replaceChildren()
        return failToOpen(error)
      }
    },
    { failedText: '合照没有打开' },
  )

  // Aborting first makes uploads and waits that are still running end as left, before the composer
  // they report to is taken down.
  onScopeDispose(() => {
    page.abort()
    mounted?.dispose()
  })
  return composer
}

/**
 * Logs the real cause and throws the text for the user. The never return type lets it end a branch
 * in the load above.
 */
function failToOpen(cause: unknown): never {
  console.warn('[cw-pose] composer not opened', cause)
  throw new Error('合照没有打开', { cause })
}
