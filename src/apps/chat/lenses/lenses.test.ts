/*
 * Checks how lenses are named, offered, chosen, made and deleted, from plain functions up to the
 * mounted grid. The REST client is replaced by one shared object of mocks, so a test decides what
 * the server answers and can read what was asked. The composables run in an effect scope that is
 * made before each test and stopped after it, which ends their watchers and runs their cleanup.
 * Many expectations compare several values at one moment as a list, so the order within the list
 * matters.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { effectScope, nextTick, ref, type EffectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ImageLensSettings, UserImageLens } from '@/characters/data/image-lenses'
import { resolveDialog } from '@/ui/dialog/use-dialog'
import type { ChatMessage } from '../data/rules/chat-message'
import { canSwitchLensOnChatPhoto } from './can-switch-lens'
import { lensCreateErrorText } from './lens-create-error-text'
import {
  defaultUserLensName,
  lensDisplayNameInput,
  lensGridOptions,
  selectedLensDisplayName,
} from './lens-options'
import { useCharacterLens } from './use-character-lens'
import { useLensMaking } from './use-lens-making'
import WriterPortraitLensGrid from './WriterPortraitLensGrid.vue'

/**
 * Hoisted together with the vi.mock below it, so the object exists before the imports run, and the
 * tests and the code under test share the same mocks.
 */
const rest = vi.hoisted(() => ({
  getCharacterImageLens: vi.fn(),
  setCharacterImageLens: vi.fn(),
  createUserImageLens: vi.fn(),
  deleteUserImageLens: vi.fn(),
}))
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => rest }))

const own = (id: string, displayName = '') => ({ id, displayName, kind: 'photo' }) as UserImageLens
/**
 * With nothing given, both selected ids are null, so the lens in use is the official one marked as
 * default, day, although film stands before it.
 */
const settings = (given: Partial<ImageLensSettings> = {}) =>
  ({
    lenses: [
      { id: 'film', displayName: '胶片', isDefault: false },
      { id: 'day', displayName: '自然光', isDefault: true },
    ],
    userLenses: [own('one'), own('two')],
    userLensTraits: [],
    selectedLensId: null,
    selectedUserLensId: null,
    userLensMax: 3,
    ...given,
  }) as ImageLensSettings

let scope: EffectScope
beforeEach(() => {
  scope = effectScope()
  // Resetting also drops answers that a test queued and didn't use, and the implementations with
  // them, so the usual answer has to be set again afterwards.
  vi.resetAllMocks()
  rest.getCharacterImageLens.mockResolvedValue(settings())
})
afterEach(() => scope.stop())

test('the lens in use has a name, also when it is the default or was never named', () => {
  // A user lens wins over an official one when both ids are set. Lens two has no name and stands
  // second, so it reads 我的镜头2. With no official lens to fall back on, the name is empty.
  expect([
    selectedLensDisplayName(settings()),
    selectedLensDisplayName(settings({ selectedLensId: 'film' })),
    selectedLensDisplayName(settings({ selectedLensId: 'film', selectedUserLensId: 'two' })),
    selectedLensDisplayName(settings({ lenses: [], userLenses: [own('one')] })),
  ]).toEqual(['自然光', '胶片', '我的镜头2', ''])
  // The ordinal is cut to a whole number and is at least 1: 2.7 gives 2, while undefined and -3
  // give 1.
  expect([2.7, undefined, -3].map(defaultUserLensName)).toEqual(['我的镜头2', '我的镜头1', '我的镜头1'])
  // Seven waves are trimmed and cut to six. Each takes two UTF-16 units, so it is whole characters
  // that are counted, not string length.
  expect(lensDisplayNameInput(' 🌊🌊🌊🌊🌊🌊🌊 ')).toBe('🌊🌊🌊🌊🌊🌊')
})

test.each([
  ['user_image_lens_limit', '最多保存 3 个镜头，请先删除一个'],
  ['invalid_object_key', '照片已失效，请重新选择'],
  ['invalid_user_image_lens_response', '镜头信息有误，请重试'],
  ['invalid_image_lens_response', '创建镜头失败，请重试'],
])('%s reads "%s"', (code, text) => {
  // The limit of 3.7 has to read as 3 in the first row's text.
  expect(lensCreateErrorText(new Error(code), 3.7)).toBe(text)
})

test("only a character's finished photo leads to their lens", () => {
  // Passes every check. Each entry of others spoils one field of it, so a true among those results
  // points at one missing check.
  const photo = {
    id: 'm',
    side: 'npc',
    messageKind: 'image',
    senderCharacterId: 'npc',
    metadata: { imageUrl: '/photo.svg' },
  } as unknown as ChatMessage
  const others: Partial<ChatMessage>[] = [
    { id: 'temp:1' },
    { isRevoked: true },
    { side: 'user' },
    { messageKind: 'sticker' },
    { senderCharacterId: null },
    { metadata: { imageUrl: ' ' } },
  ]
  expect([canSwitchLensOnChatPhoto(photo, false), canSwitchLensOnChatPhoto(photo, true)]).toEqual([
    true,
    false,
  ])
  expect(others.map((given) => canSwitchLensOnChatPhoto({ ...photo, ...given }, false))).not.toContain(true)
})

async function openPage(first = settings()) {
  // Queued for the first load; later loads get the answer set in beforeEach, unless a test sets
  // another.
  rest.getCharacterImageLens.mockResolvedValueOnce(first)
  const isOpen = ref(true)
  const names: string[] = []
  const page = scope.run(() =>
    useCharacterLens({
      isOpen: () => isOpen.value,
      characterId: () => 'npc',
      preparedView: () => null,
      onActiveName: (name) => names.push(name),
      close: () => (isOpen.value = false),
    }),
  )!
  // The composable's watcher has run at once and set isLoading already, so this does wait for the
  // answer.
  await vi.waitFor(() => expect(page.isLoading.value).toBe(false))
  return { page, isOpen, names }
}

test('a lens is in use once it is confirmed; the default one clears the choice', async () => {
  const { page, isOpen, names } = await openPage(settings({ selectedLensId: 'film' }))
  // The last of the user's lenses stands first in the grid, hence 我的镜头2 at index 0.
  expect([page.selection.value, page.options.value[0]?.displayName]).toEqual(['official:film', '我的镜头2'])
  page.selection.value = 'official:day'
  // The failure leaves the page open and day chosen, so the second confirm can send the same
  // choice again.
  rest.setCharacterImageLens.mockRejectedValueOnce(new Error('offline'))
  await page.confirm()
  expect([page.errorText.value, isOpen.value]).toEqual(['使用失败，请重试', true])
  rest.setCharacterImageLens.mockResolvedValueOnce(settings())
  await page.confirm()
  // The official default is sent as null, not as its id day.
  expect(rest.setCharacterImageLens).toHaveBeenLastCalledWith('npc', null)
  expect([names, isOpen.value]).toEqual([['胶片', '自然光'], false])
})

test('confirming what is in use already asks the server for nothing', async () => {
  const { page, isOpen } = await openPage()
  // The selection and the lens in use are both official:day here, so confirm closes without a
  // request.
  await page.confirm()
  expect([isOpen.value, rest.setCharacterImageLens.mock.calls.length]).toEqual([false, 0])
})

test('a new lens is chosen at once, and a deleted one gives way to the default', async () => {
  const { page, names } = await openPage(settings({ selectedUserLensId: 'one' }))
  page.onCreated(own('three', '海边'))
  expect([page.selection.value, page.options.value[0]?.displayName]).toEqual(['user:three', '海边'])
  // Lens three was chosen but not in use, so the choice returns to one. Deleting one clears it
  // from the settings as well, which leaves the default.
  page.onDeleted('three')
  expect(page.selection.value).toBe('user:one')
  page.onDeleted('one')
  expect([page.selection.value, names.at(-1)]).toEqual(['official:day', '自然光'])
})

test('a failed first load says so, a failed reload leaves what is shown', async () => {
  const { page, isOpen } = await openPage()
  rest.getCharacterImageLens.mockRejectedValue(new Error('offline'))
  isOpen.value = false
  // The watcher must see the closed state first; false and true within one tick would be no
  // change, and no second load would start.
  await nextTick()
  isOpen.value = true
  // Comes before the look at isLoading, which is still false from the first load until the second
  // one starts.
  await vi.waitFor(() => expect(rest.getCharacterImageLens).toHaveBeenCalledTimes(2))
  await vi.waitFor(() => expect(page.isLoading.value).toBe(false))
  expect([page.hasFailed.value, page.canConfirm.value]).toEqual([false, true])
})

test('the same wish for a lens keeps its request id, another name makes another wish', async () => {
  rest.createUserImageLens.mockRejectedValue(new Error('image_describe_failed'))
  const making = scope.run(() =>
    useLensMaking({ traits: [{ id: 'scenery' }], ordinal: 2, lensMax: () => 3, onCreated: () => undefined }),
  )!
  // Portrait isn't among the traits, so the first one, scenery, is taken. Submitting is blocked
  // because kind starts as photo and none is picked.
  expect([making.name.value, making.trait.value, making.canSubmit.value]).toEqual([
    '我的镜头2',
    'scenery',
    false,
  ])
  making.kind.value = 'prompt'
  making.prompt.value = '胶'.repeat(150)
  // The limit is applied by a watcher, so the 150 characters are cut to 100 only with the next
  // tick.
  await nextTick()
  expect(making.prompt.value).toHaveLength(100)
  await making.submit()
  await making.submit()
  making.name.value = '海边'
  await making.submit()
  // The first two calls carry the same prompt, name and trait and share an id; the third differs
  // in its name alone.
  const [first, second, third] = rest.createUserImageLens.mock.calls.map(([body]) => body.clientRequestId)
  expect([first === second, first === third]).toEqual([true, false])
  expect(making.errorText.value).toBe('没有识别出镜头风格，请换一张')
})

test('a lens that is gone already counts as deleted', async () => {
  const props = { heading: '', lensKey: '', loading: false, loaded: true, error: false }
  const texts = { deleteMessage: '', deleteError: '删除失败，请重试' }
  const options = lensGridOptions({ lenses: [], userLenses: [own('one')] })
  const grid = mount(WriterPortraitLensGrid, { props: { ...props, ...texts, options } })
  // Clicks, accepts the question in the dialog and lets the refused request settle, so the grid
  // has reacted when this returns.
  const remove = async (failure: Error) => {
    rest.deleteUserImageLens.mockRejectedValueOnce(failure)
    await grid.get('.remove').trigger('click')
    resolveDialog(true)
    await flushPromises()
  }
  await remove(new Error('offline'))
  expect([grid.get('[role=alert]').text(), grid.emitted('deleted')]).toEqual(['删除失败，请重试', undefined])
  // This failure says that the lens no longer exists, so the grid reports it as deleted and the
  // earlier error text goes.
  await remove(Object.assign(new Error('user_image_lens_not_found'), { status: 404 }))
  expect([grid.find('[role=alert]').exists(), grid.emitted('deleted')]).toEqual([false, [['one']]])
})
