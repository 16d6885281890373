/*
 * Checks which photos the viewer lists and opens, using one stored image message and three
 * temporary ones. The clock is set to 1 because the viewer lists nothing while it is 0.
 */
import { ref, shallowRef } from 'vue'
import { expect, test } from 'vitest'
import { normalizeChatMessage } from '../../data/rules/chat-message'
import type { TempBubble } from '../../data/rules/temp-bubble'
import { usePhotoViewer } from './use-photo-viewer'

const metadata = { imageUrl: '/a.jpg' }

function openViewer(temps: Partial<TempBubble>[]) {
  return usePhotoViewer({
    messages: shallowRef([normalizeChatMessage({ id: 'm1', messageKind: 'image', metadata })]),
    temps: shallowRef(temps.map((temp) => ({ messageKind: 'image', metadata, ...temp }) as TempBubble)),
    resendingIds: shallowRef(new Set<string>()),
    now: ref(1),
    findMessageElement: () => null,
    isReadOnly: ref(false),
  })
}

test('a photo that did not get through can be looked at, and what is no photo opens nothing', () => {
  const viewer = openViewer([
    { tempId: 'lost', status: 'failed' },
    { tempId: 'stored', status: 'failed', isStored: true },
    { tempId: 'going', status: 'pending' },
  ])
  // "stored" is left out although it failed, and "going" because it is pending. Temporary photos
  // carry the prefix "temp:".
  expect(viewer.photos.value.map(({ id }) => id)).toEqual(['m1', 'temp:lost'])
  viewer.open({ messageId: 'temp:going' })
  expect(viewer.photoId.value).toBe('')
  viewer.open({ messageId: 'temp:lost' })
  // The lens is looked up among stored messages only, so a temporary photo has none to switch.
  expect([viewer.photoId.value, viewer.canSwitchLens.value]).toEqual(['temp:lost', false])
})
