import { withHistoryDatabase, type RefPhotoRecord } from './history-database'

type Person = RefPhotoRecord['who']

/** Without a picture the person's is forgotten. */
export async function saveRefPhoto(who: Person, blob?: Blob | null): Promise<void> {
  if (who !== 'A' && who !== 'B') throw new Error('saveRefPhoto: who must be A or B')
  await withHistoryDatabase<unknown>((database) =>
    blob
      ? database.put('refs', { who, blob, type: blob.type || 'image/jpeg', updatedAt: Date.now() })
      : database.delete('refs', who),
  )
}

/** Pictures that can't be read count as none; the user picks them again. */
export const loadRefPhotos = (): Promise<Record<Person, Blob | null>> =>
  withHistoryDatabase(async (database) => {
    try {
      const [a, b] = await Promise.all([database.get('refs', 'A'), database.get('refs', 'B')])
      return { A: a?.blob ?? null, B: b?.blob ?? null }
    } catch (error) {
      console.warn('[cw-pose] reference photos not read', error)
      return { A: null, B: null }
    }
  })
