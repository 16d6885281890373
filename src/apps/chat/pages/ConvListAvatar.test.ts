/*
 * Checks which picture, letter or sign stands for a conversation in the list, and how its unread
 * badge reads. Pictures are made to fail by firing an error event on the img, and the avatar then
 * has to move on to its next fallback.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { fakeRow } from '../data/fake-chat'
import type { ConversationSummary } from '../data/rules/conversation-summary'
import ConvListAvatar from './ConvListAvatar.vue'

// The rest of the module stays real; only the acting persona is fixed, as me.
vi.mock('@/core/session/acting-identity', async (original) => ({
  ...(await original<object>()),
  useEffectiveMask: () => ({ characterId: ref('me') }),
}))

const group = { conversationKind: 'group' } as const
const roster = (...ids: string[]) => ({
  items: ids.map((characterId) => ({
    characterId,
    virtualAccountId: null,
    displayName: characterId,
    characterType: null,
    avatarUrl: null,
  })),
  groupName: '',
  groupAvatarUrl: null,
  createdByUserId: null,
})
const show = (fields: Partial<ConversationSummary>, more: object = {}) =>
  mount(ConvListAvatar, {
    props: { conversation: fakeRow(1, fields), ...more },
    global: { mocks: { $text: (text: string) => text } },
  })

test('a group shows its picture, else up to four faces of others, else a sign', async () => {
  // Six members, of which me is left out, so four of the other five fill the grid.
  const groupRoster = roster('a', 'me', 'b', 'c', 'd', 'e')
  const avatar = show({ ...group, groupAvatarUrl: 'broken.png' }, { groupRoster })
  expect(avatar.find('.conv-avatar-grid').exists()).toBe(false)
  await avatar.get('img').trigger('error')
  expect(avatar.findAll('.conv-avatar-cell')).toHaveLength(4)
  // A face for me would bring an m into the text.
  expect(avatar.text()).not.toContain('m')
  await avatar.setProps({ groupRoster: roster('me') })
  // get throws without an img, so the picture has to be tried again once the roster changes. With
  // nobody but me in the group, the sign is what remains.
  await avatar.get('img').trigger('error')
  expect(avatar.text()).toContain('💬')
})

test('a friend without a picture has that of the last message, else a letter', async () => {
  const avatar = show({ lastSenderAvatarUrl: 'last.png', directPeerDisplayName: '小雨' })
  expect(avatar.get('img').attributes('src')).toBe('last.png')
  await avatar.get('img').trigger('error')
  expect(avatar.text()).toBe('小')
  // The earlier failure must not hold back a new picture.
  await avatar.setProps({ conversation: fakeRow(1, { directPeerAvatarUrl: 'new.png' }) })
  expect(avatar.get('img').attributes('src')).toBe('new.png')
})

test('the badge ends at 99', async () => {
  const avatar = show({}, { unreadCount: 100 })
  expect(avatar.get('.conv-avatar-badge').text()).toBe('99+')
  await avatar.setProps({ unreadCount: 0 })
  expect(avatar.find('.conv-avatar-badge').exists()).toBe(false)
})
