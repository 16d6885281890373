/*
 * Keeps one picture for each of the two people, a local blob or an address, and mirrors it into
 * the tiles found by data-who. A picked file goes one of two ways: with onPickRef the host takes
 * it and the address it returns is shown, otherwise the blob is shown at once and handed to
 * saveRefPhoto. Both ways end in set, which swaps the record and then paints. Inputs get their
 * listeners once, on creation, so the tiles must be in the page by then.
 */
import type { PeopleNames, PickReference } from '@/pose/composer/mount-types'
import { queryInQualityRoot } from '@/pose/composer/quality/quality-root'
import { PERSON_IDS, type Both, type PersonId } from '@/pose/engine/figures/person'
import { saveRefPhoto } from '@/pose/engine/history/ref-photos'
import { displayText } from '@/platform/display/display-text'
import { hasLeft } from '../jobs/left-page'
import type { NewReference } from './photo-flow-types'

interface ReferenceTilesOptions {
  names: PeopleNames
  lockRefs?: boolean
  onPickRef?: PickReference
  showToast(text: string): void
  hideToast(): void
  /** How many photos are on their way has changed. */
  onUploads(): void
}

interface Reference {
  blob: Blob | null
  displayUrl: string
  /** Of the blob, made when it is first shown. */
  objectUrl: string
  /** Uploads are numbered: an older one that comes later changes nothing. */
  asked: number
  applied: number
}

const nobody = (): Reference => ({ blob: null, displayUrl: '', objectUrl: '', asked: 0, applied: 0 })

/** What the two look like: the tiles below the shot, and the photos that are picked for them. */
export function createReferenceTiles(options: ReferenceTilesOptions) {
  const references: Both<Reference> = { A: nobody(), B: nobody() }
  let uploads = 0
  let isReleased = false

  const tileOf = (who: PersonId) => queryInQualityRoot(`.shot-ref[data-who="${who}"]`)
  const inputOf = (who: PersonId) => tileOf(who)?.querySelector<HTMLInputElement>('input[type=file]')

  function paint(who: PersonId): void {
    const reference = references[who]
    const thumb = tileOf(who)?.querySelector<HTMLImageElement>('.shot-ref-thumb')
    const hasImage = has(who)
    tileOf(who)?.classList.toggle('has-image', hasImage)
    if (!thumb) return
    thumb.hidden = !hasImage
    if (hasImage) {
      // Made once and reused by later paints, so repainting doesn't pile up object URLs.
      if (reference.blob) reference.objectUrl ||= URL.createObjectURL(reference.blob)
      thumb.src = reference.objectUrl || reference.displayUrl
      thumb.alt = displayText(`${options.names[who]}的参考图`)
      return
    }
    thumb.removeAttribute('src')
    thumb.alt = ''
    const input = inputOf(who)
    if (input) input.value = ''
  }

  // An object URL holds its blob in memory until it is revoked. Emptying the field is what lets
  // paint make a new one.
  function revoke(reference: Reference): void {
    if (reference.objectUrl) URL.revokeObjectURL(reference.objectUrl)
    reference.objectUrl = ''
  }

  function set(
    who: PersonId,
    blob: Blob | null,
    { persist = true, displayUrl = '' }: NewReference = {},
  ): void {
    // Has to come before the new picture is painted: paint prefers an objectUrl that is already
    // there and would go on showing the old blob.
    revoke(references[who])
    Object.assign(references[who], { blob, displayUrl })
    paint(who)
    if (!persist) return
    saveRefPhoto(who, blob).catch((error: unknown) => {
      console.warn('[cw-pose] reference photo not kept', error)
    })
  }

  const has = (who: PersonId): boolean => Boolean(references[who].blob || references[who].displayUrl)

  async function hand(who: PersonId, file: File, onPickRef: PickReference): Promise<void> {
    const reference = references[who]
    const number = ++reference.asked
    const isLatest = () => !isReleased && number === reference.asked
    uploads += 1
    options.onUploads()
    options.showToast('正在保存照片')
    try {
      const displayUrl = await onPickRef(who, file)
      // If uploads 1 and 2 run together and 2 answers first, applied is 2, so 1 is dropped because
      // 2 > 1. If 1 answers first, it is shown until 2 replaces it, and the toast stays up for 2.
      if (isReleased || reference.applied > number) return
      reference.applied = number
      if (displayUrl) set(who, null, { persist: false, displayUrl })
      if (isLatest()) options.hideToast()
    } catch (error) {
      if (!isLatest() || hasLeft(error)) return
      options.showToast((error instanceof Error && error.message) || '照片没有保存，请重试')
    } finally {
      // Runs on the early returns as well, so the count comes back to zero whatever happens.
      uploads -= 1
      options.onUploads()
    }
  }

  for (const who of PERSON_IDS) {
    const input = inputOf(who)
    const tile = tileOf(who)
    if (!input || !tile) continue
    // Locked tiles still take a pick when the host handles it; without onPickRef they are switched
    // off and get no listener.
    if (options.lockRefs && !options.onPickRef) {
      input.disabled = true
      input.hidden = true
      tile.style.pointerEvents = 'none'
      continue
    }
    input.addEventListener('change', () => {
      const file = input.files?.[0]
      // Browsers fire no change event when the same file is picked twice in a row, unless the
      // value is emptied. The file is read first because emptying also clears the list.
      input.value = ''
      if (!file) return
      if (options.onPickRef) void hand(who, file, options.onPickRef)
      else set(who, file)
    })
  }

  return {
    set,
    has,
    paint: () => PERSON_IDS.forEach(paint),
    blobs: (): Both<Blob | null> => ({ A: references.A.blob, B: references.B.blob }),
    isUploading: () => uploads > 0,
    release(): void {
      isReleased = true
      PERSON_IDS.forEach((who) => revoke(references[who]))
    },
  }
}

export type ReferenceTiles = ReturnType<typeof createReferenceTiles>
