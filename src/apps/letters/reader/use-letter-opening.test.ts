/*
 * Checks when the envelope may move: not before the server's answer, and for a capsule not before
 * its reply is written. `readerOf` builds a small reading with real motion and opening logic
 * around a reactive set of letters, while `open` and `refresh` are replaced. Tests change letters
 * through `patch` and then advance the fake clock, which runs both timers and pending promises.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { computed, effectScope, nextTick, ref, type EffectScope } from 'vue'
import type { Letter } from '../data/letter-records'
import { useLetterMotion } from './use-letter-motion'
import { useLetterOpening } from './use-letter-opening'
import type { Reading } from './use-reading'

let scope: EffectScope
beforeEach(() => {
  vi.useFakeTimers()
  scope = effectScope()
})
afterEach(() => {
  // Stopping the scope ends the watchers and clears the timers registered in it, so no poll
  // reaches into the next test.
  scope.stop()
  vi.useRealTimers()
})

/** The reader's shared part around a few letters; `open` is the server. */
function readerOf(letters: Partial<Letter>[], open: (id: string) => Promise<unknown>) {
  const state = ref({
    entities: Object.fromEntries(
      letters.map((each, index) => [
        `l${index}`,
        { letterPublicId: `l${index}`, paperBody: '', ...each } as Letter,
      ]),
    ),
  })
  const letterId = ref('l0')
  const letter = computed(() => state.value.entities[letterId.value])
  const refresh = vi.fn(async () => undefined)
  return scope.run(() => {
    // Created inside the scope because the motion and the opening register their cleanup with
    // `onScopeDispose`.
    const motion = useLetterMotion('sealed', () => !letter.value?.sealed)
    const reading = {
      props: { letterPublicId: 'l0', mailboxTab: 'received' },
      state,
      actions: { open },
      letterId,
      letter,
      motion,
      refresh,
      errorText: ref(''),
      isActive: ref(true),
      isTopPage: ref(true),
      isListShown: ref(false),
      isLoading: ref(false),
      isReadable: ref(true),
      isOwnRecord: ref(false),
      readingError: ref(null),
      // Marks never go stale here and resets do nothing, so these tests don't cover a change of
      // letter during a request.
      mark: () => () => true,
      onReset: () => undefined,
      switchTo: (id: string) => (letterId.value = id),
    }
    const opening = useLetterOpening(reading as unknown as Reading)
    const patch = (id: string, fields: Partial<Letter>) => Object.assign(state.value.entities[id]!, fields)
    return { ...reading, ...opening, phase: motion.phase, patch }
  })!
}

test('an envelope stays closed until its letter is there', async () => {
  let answer = (_isOpened: boolean) => {}
  const reader = readerOf(
    [{ sealed: true }],
    () =>
      new Promise((resolve, reject) => {
        // The patch runs before the promise resolves, as `isConfirmed` looks at the record's
        // `sealed` right after the wait.
        answer = (isOpened) =>
          isOpened ? resolve(reader.patch('l0', { sealed: false })) : reject(new Error('lost'))
      }),
  )
  void reader.open()
  await vi.advanceTimersByTimeAsync(3000)
  expect(reader.phase.value).toBe('sealed')
  answer(false)
  await vi.advanceTimersByTimeAsync(0)
  expect([reader.phase.value, reader.errorText.value]).toEqual(['sealed', '拆开失败，请重试'])

  void reader.open()
  // `open` reaches the server call before its first wait, so `answer` already belongs to this
  // second request.
  answer(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(reader.phase.value).toBe('opening')
  await vi.advanceTimersByTimeAsync(3000)
  expect([reader.phase.value, reader.errorText.value]).toEqual(['opened', ''])
})

test('a due capsule is asked for its answer until that is written, and then opens by itself', async () => {
  const capsule = { mailboxKey: 'time_capsule', direction: 'mask_to_npc', sealed: true } as const
  const reader = readerOf([capsule, { sealed: true }], async (id) => {
    // Opening `l0` leaves it unsealed with its answer being written; opening `l1` leaves it
    // unsealed and ready.
    reader.patch(id, { sealed: false, replyWriting: id === 'l0' })
  })
  await reader.open()
  await nextTick()
  expect([reader.phase.value, reader.isClockTurning.value]).toEqual(['sealed', true])
  await vi.advanceTimersByTimeAsync(8000)
  // The mocked refresh changes nothing, so the poll's condition doesn't fall and rise again and no
  // second timer is set.
  expect(reader.refresh).toHaveBeenCalledOnce()

  // The end of writing wakes the deferred opening, which opens `l1`, switches to it and starts its
  // motion without another tap.
  reader.patch('l0', { replyWriting: false, replyLetterPublicId: 'l1' })
  await vi.advanceTimersByTimeAsync(0)
  expect([reader.letterId.value, reader.phase.value]).toEqual(['l1', 'opening'])
})
