/*
 * Covers a user's own persona: the page that edits it, the switch to another one and the draft of
 * a new one. The REST client, the session and the templates are mocked, while the toast and the
 * image review notices are the real shared modules. `inComponent` gives the composables a
 * component to live in, and `beforeEach` restores the default answers.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, nextTick, ref, shallowRef } from 'vue'
import type { Character } from '@/characters/data/character'
import { updateReferencePhotosSupported } from '@/characters/data/reference-photo-support'
import { dispatchUgcImageReviewReverted } from '@/core/notices/image-review-reverted'
import { globalToast, showCwGlobalToast } from '@/ui/toast/global-toast'
import { useMaskEditor } from './use-mask-editor'
import { useMaskSwitch } from './use-mask-switch'
import { useMyIdentity } from './use-my-identity'

/**
 * Has only the fields these tests need, hence the cast through `unknown`. Its id is also the
 * active mask of the mocked user.
 */
const persona = {
  id: 'p',
  characterType: 'persona',
  ownerUserId: 'anna',
  displayName: '小满',
  avatarUrl: '/old.png',
  worldbookId: 'w',
  editorTemplateKey: 'persona-default',
  structuredProfile: { gender: '女' },
} as unknown as Character
const photo = (objectKey: string) => ({ objectKey, url: `/${objectKey}` })

/**
 * Vitest moves `vi.mock` calls above the imports, so the objects their factories use have to be
 * created by `vi.hoisted`.
 */
const rest = vi.hoisted(() => ({
  getCharacter: vi.fn(),
  listCharacterReferencePhotos: vi.fn(),
  replaceCharacterReferencePhotos: vi.fn(),
  updateWithOptionalAvatarFromEditor: vi.fn(),
  uploadMediaWithPublicUrl: vi.fn(),
}))
const switchActiveMask = vi.hoisted(() => vi.fn())
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => rest }))
vi.mock('@/core/root/switch-active-mask', () => ({ switchActiveMask }))
vi.mock('@/core/root/session-lifecycle', () => ({
  useMe: () => ({ user: { value: { id: 'anna', activeMaskCharacterId: 'p' } } }),
  refreshMe: async () => null,
}))
vi.mock('@/characters/data/use-character-editor-templates', () => ({
  useCharacterEditorTemplates: () => ({ loadTemplateByKey: async (key: string) => ({ key, fields: [] }) }),
}))

beforeEach(() => {
  // Resetting also removes the mocks' implementations, which is why the default answers are set
  // again right below.
  vi.resetAllMocks()
  updateReferencePhotosSupported('1.10.8')
  rest.getCharacter.mockResolvedValue(persona)
  rest.updateWithOptionalAvatarFromEditor.mockResolvedValue(persona)
  rest.listCharacterReferencePhotos.mockResolvedValue({ photoMax: 4, photos: ['a', 'b'].map(photo) })
  // The toast is shared by the whole module. The '-' takes the place of an earlier message, so a
  // test can tell that no new one was shown.
  showCwGlobalToast('-')
})

/**
 * Composables that use lifecycle hooks or injection need a running setup. `mount` runs it
 * synchronously, so `made` is assigned before the return.
 */
function inComponent<T>(setup: () => T): T {
  let made!: T
  mount(
    defineComponent(() => {
      made = setup()
      return () => null
    }),
  )
  return made
}

async function openPage() {
  const scrollToField = vi.fn()
  const whenNameRolled = async () => undefined
  const page = inComponent(() => useMyIdentity(undefined, { scrollToField, whenNameRolled }))
  // The profile and the photos load separately, and the tests change both, so both have to be
  // ready.
  await vi.waitFor(() => expect(page.isReady.value && page.photos.ready.value).toBe(true))
  return { ...page, scrollToField }
}

test('a persona counts as saved when both its profile and its photos are', async () => {
  const { displayName, message, photos, save, scrollToField } = await openPage()
  // A name of spaces only counts as missing: the page scrolls to the field and sends nothing.
  displayName.value = ' '
  await save()
  expect(scrollToField).toHaveBeenCalledWith('displayName')
  expect(rest.updateWithOptionalAvatarFromEditor).not.toHaveBeenCalled()

  displayName.value = ' 小雪 '
  photos.remove('a')
  // Fails the photos once, with a code that the page translates into its own message. The success
  // toast must not appear, as the '-' shows.
  rest.replaceCharacterReferencePhotos.mockRejectedValueOnce(new Error('reference_photo_max'))
  await save()
  expect([message.value, globalToast.message]).toEqual(['照片超过上限，请先删掉几张', '-'])

  rest.replaceCharacterReferencePhotos.mockResolvedValue({ photoMax: 4, photos: [photo('b')] })
  await save()
  expect([message.value, globalToast.message]).toEqual(['', '保存成功'])
  // The name is trimmed, while the worldbook and the profile go along unchanged, so that saving a
  // name doesn't drop them.
  const update = { displayName: '小雪', worldbookId: 'w', structuredProfile: { gender: '女' } }
  expect(rest.updateWithOptionalAvatarFromEditor).toHaveBeenLastCalledWith(
    'p',
    expect.objectContaining(update),
    null,
  )
})

test('a picture that a review took down disappears, and nothing else does', async () => {
  const { currentAvatarUrl, photos } = await openPage()
  // Both answers change before the first notice is sent, so the checks show which part each notice
  // reloads.
  rest.getCharacter.mockResolvedValue({ ...persona, avatarUrl: '' })
  rest.listCharacterReferencePhotos.mockResolvedValue({ photoMax: 4, photos: [photo('b')] })
  dispatchUgcImageReviewReverted({ characterId: 'other', purpose: 'avatar' })
  dispatchUgcImageReviewReverted({ characterId: 'p', purpose: 'reference_photo' })
  await vi.waitFor(() => expect(photos.items.value).toEqual([photo('b')]))
  // The notice was about a reference photo, so the avatar stays although the server would already
  // answer with an empty one.
  expect(currentAvatarUrl.value).toBe('/old.png')
  dispatchUgcImageReviewReverted({ characterId: 'p', purpose: 'avatar' })
  await vi.waitFor(() => expect(currentAvatarUrl.value).toBe(''))
})

test('a switch shows its end for a while, and a refused one says why', async () => {
  vi.useFakeTimers()
  const manager = { reload: vi.fn(async () => undefined), errorMsg: ref('') }
  const masks = inComponent(() => useMaskSwitch(manager))
  // Not awaited, so that the state during the switch can be seen: it is pending before the first
  // timer runs.
  const switched = masks.setActive(persona)
  expect([masks.pendingId.value, masks.switching.value]).toEqual(['p', true])
  // 419 ms and one more make 420, the shortest time the switch is shown even if the server answers
  // at once. Only then is the list reloaded.
  await vi.advanceTimersByTimeAsync(419)
  expect(manager.reload).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  await switched
  expect([masks.notice.value, masks.switching.value]).toEqual(['🟢 已成功连接至「小满」', false])
  // The notice of success goes away by itself within 3 seconds.
  vi.advanceTimersByTime(3000)
  expect(masks.notice.value).toBe('')

  switchActiveMask.mockRejectedValue(new Error('网络断了'))
  await masks.setActive(persona)
  // A refused switch puts the reason into the manager's error and leaves neither a notice nor a
  // pending mask behind.
  expect([manager.errorMsg.value, masks.notice.value, masks.pendingId.value]).toEqual(['网络断了', '', ''])
})

test('a half-written persona is there again after a reload, until it is saved or given up', async () => {
  const saveCharacter = vi.fn(async () => true as const)
  const manager = { saveCharacter, removeCharacter: vi.fn(), createdWithoutAvatar: shallowRef(null) }
  // Each call makes a new editor, as a reload of the page would, so text that reappears must have
  // been kept outside the composable.
  const openNew = () => {
    const editor = inComponent(() => useMaskEditor(manager))
    editor.startCreate('w')
    return editor
  }
  openNew().form.displayName = '阿澈'
  // Gives the watchers a chance to run, so that the typed name can be stored before the next
  // editor opens.
  await nextTick()
  const again = openNew()
  expect([again.form.displayName, again.isUnsaved.value]).toEqual(['阿澈', true])
  await again.doSave(null)
  // Saving clears the stored draft, so new editors start empty and have nothing unsaved.
  expect([openNew().form.displayName, openNew().isUnsaved.value]).toEqual(['', false])
})
