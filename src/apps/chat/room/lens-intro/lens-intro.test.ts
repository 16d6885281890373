/*
 * Tests the lens intro from its parts up to the whole hook: which messages count as fresh, how the
 * steps follow one another, and where the hole and the card are placed. The hook runs in an effect
 * scope with plain refs in place of the room, and fake timers drive its repeated search for a
 * photo.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref, shallowRef, type EffectScope } from 'vue'
import { createFreshMessages } from './fresh-messages'
import { introCardPlace, spotlightCutoutPath } from './spotlight-geometry'
import { useImageLensIntro } from './use-image-lens-intro'

const list = (...ids: string[]) => ids.map((id) => ({ id }))
const PHOTO = { top: 400, left: 60, width: 160, height: 220 }
let scope: EffectScope

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  scope = effectScope()
  // The hook takes its viewport from the body and counts places from its corner; at 0, 0 the
  // photo's numbers stay as they are.
  vi.spyOn(document.body, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 390, 844))
})
afterEach(() => {
  // Stopping the scope removes the hook's window listeners, which would otherwise react to the
  // events of the next test.
  scope.stop()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

function openRoom() {
  const conversationId = ref('a')
  const messages = shallowRef(list('1'))
  const viewedId = ref('')
  const photo = shallowRef<typeof PHOTO | null>(PHOTO)
  const intro = scope.run(() =>
    useImageLensIntro({
      conversationId: () => conversationId.value,
      messages: () => messages.value,
      isEntering: () => false,
      isReadOnly: () => false,
      viewedId: () => viewedId.value,
      measurePhoto: () => photo.value,
      measureViewedPhoto: () => photo.value,
    }),
  )!
  return { conversationId, messages, viewedId, photo, ...intro }
}

test('only what comes at the end while one is in the chat is fresh', () => {
  const fresh = createFreshMessages()
  const see = (ids: string[], conversationId = 'a', isEntering = false) =>
    fresh.sync(list(...ids), { conversationId, isEntering })
  const freshIds = () => ['0', '1', '2', '3', '4'].filter(fresh.has).join('')
  see(['1'], 'a', true)
  // This is the first list after entering, so it only sets the starting point: '2' is not fresh.
  see(['1', '2'])
  expect(freshIds()).toBe('')
  // '2' is the last known id, so only '3' after it is new; '0' came in front, as an older page
  // does.
  see(['0', '1', '2', '3'])
  expect(freshIds()).toBe('3')
  // The last known id '3' is missing from this list, so nothing can be said about '4', and it
  // isn't added.
  see(['4'])
  expect(freshIds()).toBe('3')
  see([], 'b')
  see([], 'b', true)
  see(['0'], 'b')
  expect(freshIds()).toBe('')
  // A chat that is empty once entered has no last id, so its first message counts as fresh.
  see([], 'c')
  see(['1'], 'c')
  expect(freshIds()).toBe('1')
})

test('a new photo is lit, then its large form, and never again', async () => {
  const room = openRoom()
  await room.onImageLoaded('1')
  expect(room.isVisible.value).toBe(false)

  room.messages.value = list('1', '2')
  await nextTick()
  await room.onImageLoaded('2')
  expect([room.isVisible.value, room.blocksLongPress.value]).toEqual([true, true])
  // Another photo is being viewed: the light hides but the step stays 'photo', so closing the
  // viewer brings it back.
  room.viewedId.value = '1'
  await nextTick()
  expect(room.isVisible.value).toBe(false)
  room.viewedId.value = ''
  await nextTick()
  expect([room.isVisible.value, room.isInViewer.value]).toEqual([true, false])

  // The large photo can't be measured yet, so the first try fails and the next one comes 120 ms
  // later.
  room.photo.value = null
  room.viewedId.value = '2'
  await nextTick()
  expect(room.isVisible.value).toBe(false)
  room.photo.value = PHOTO
  vi.advanceTimersByTime(120)
  expect([room.isVisible.value, room.isInViewer.value]).toEqual([true, true])
  room.onViewerHeld()
  expect(room.isVisible.value).toBe(false)

  // The new chat puts the step back to idle and '3' is fresh there, so it is the stored mark from
  // opening '2' that keeps the intro away.
  room.conversationId.value = 'b'
  await nextTick()
  room.messages.value = list('1', '2', '3')
  await nextTick()
  await room.onImageLoaded('3')
  expect(room.isVisible.value).toBe(false)
})

test('the light follows the photo, and goes out with it', async () => {
  const room = openRoom()
  room.messages.value = list('1', '2')
  await nextTick()
  await room.onImageLoaded('2')
  room.photo.value = { ...PHOTO, top: -200 }
  window.dispatchEvent(new Event('scroll'))
  expect(room.isVisible.value).toBe(false)
  room.photo.value = { ...PHOTO, top: 100 }
  window.dispatchEvent(new Event('scroll'))
  // The lit hole starts 8 px above the photo: 100 becomes 92.
  expect(room.rect.value?.top).toBe(92)
  room.messages.value = list('1')
  await nextTick()
  expect([room.isVisible.value, room.blocksLongPress.value]).toEqual([false, false])
})

test('the card keeps to the screen, and the hole is round at its corners', () => {
  const viewport = { width: 390, height: 844 }
  const hole = { top: 392, left: 10, width: 100, height: 20 }
  // The hole's centre is 60, so the card would start at -90 and is held at 16. Its bottom is 844 -
  // 392 + 14 = 466, and the tail sits at 60 - 16 - 6 = 38.
  expect(introCardPlace(hole, viewport)).toMatchObject({ left: 16, width: 300, bottom: 466, tailLeft: 38 })
  // With 50 px above it the card goes below, where 50 + 780 + 14 = 844 is cut to 844 - 16 - 168 =
  // 660.
  expect(introCardPlace({ ...hole, top: 50, height: 780 }, viewport)).toMatchObject({
    top: 660,
    bottom: undefined,
  })
  // The radius of 18 shrinks to half the height, 10, which leaves straight edges of 80 and 0.
  expect(spotlightCutoutPath(viewport, hole)).toBe(
    'M0 0 H390 V844 H0 Z M20 392 h80 a10 10 0 0 1 10 10 v0 a10 10 0 0 1 -10 10 h-80 a10 10 0 0 1 -10 -10 v0 a10 10 0 0 1 10 -10 Z',
  )
})
