/*
 * Fills the archive by chance, one run at a time, between `begin` and `end`. Gender is filled
 * before the name is drawn, and the other fields are filled while the draw is still going on.
 */
import { nextTick, onScopeDispose, ref } from 'vue'
import { clampDisplayName } from '@/characters/data/profile-limits'
import type { ArchiveView } from './archive-blanks'
import { clearArchiveForReroll, fillArchive, fillGender, type FillMode } from './random-archive'
import { useWaits } from '../use-waits'

/** So long the rows show that something happens, however fast the name comes. */
const LEAST_MS = 560
const AFTERGLOW_MS = 180

interface FillParts {
  view: () => ArchiveView
  /** What changes between these two isn't the user's doing. */
  begin: () => void
  end: (mode: FillMode) => void
}

/** Lets chance write the archive. */
export function useRandomFill({ view, begin, end }: FillParts) {
  const isRolling = ref(false)
  const { wait } = useWaits()
  let isGone = false
  onScopeDispose(() => (isGone = true))

  async function run(mode: FillMode): Promise<void> {
    if (isRolling.value) return
    const { rp } = view()
    isRolling.value = true
    begin()
    try {
      if (mode === 'reroll') clearArchiveForReroll(view())
      fillGender(view(), mode)
      await nextTick()
      const nameBefore = rp.displayName
      const needsName = mode === 'reroll' || !nameBefore.trim()
      // The draw and the shortest display time run side by side: a name that takes 200 ms still
      // waits until 560, one that takes 900 adds no delay.
      const drawing = Promise.all([needsName ? rp.rollWriterName() : null, wait(LEAST_MS)])
      fillArchive(view(), mode)
      const [name] = await drawing
      if (isGone) return
      // A name typed during the draw wins over the drawn one.
      if (name && rp.displayName === nameBefore) rp.displayName = clampDisplayName(name)
      await wait(AFTERGLOW_MS)
    } finally {
      // Runs after an error or an early return too, so `begin` is always matched.
      end(mode)
      isRolling.value = false
    }
  }

  return { isRolling, run }
}
