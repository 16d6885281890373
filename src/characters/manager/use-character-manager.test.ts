/*
 * Runs the character manager and the identity loader against a mocked REST client and session. The
 * dialog is the real one: tests answer it through `resolveDialog`. The cases follow saving from
 * refused forms to payloads and half-failed creations, then deletion with and without an answer,
 * then whose personas may be loaded.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { AvatarNotSavedError } from '@/characters/data/avatar-not-saved-error'
import type { Character } from '@/characters/data/character'
import { SAVE_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { dialogState, resolveDialog } from '@/ui/dialog/use-dialog'
import { useCharacterManager } from './use-character-manager'
import { useCurrentIdentity } from './use-current-identity'

/**
 * Vitest moves `vi.mock` above the imports, so what its factories use has to be hoisted too.
 */
const rest = vi.hoisted(() => ({
  listCharacters: vi.fn(),
  getCharacter: vi.fn(),
  deleteCharacter: vi.fn(),
  createWithOptionalAvatarFromEditor: vi.fn(),
  updateWithOptionalAvatarFromEditor: vi.fn(),
}))
const refreshMe = vi.hoisted(() => vi.fn())
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => rest }))
vi.mock('@/core/root/session-lifecycle', () => ({
  // `anna` owns the personas, and `p` is the one loaded when no id is given.
  useMe: () => ({ user: { value: { id: 'anna', activeMaskCharacterId: 'p' } } }),
  refreshMe,
}))

const form = {
  displayName: ' 小满 ',
  editorTemplateKey: 'persona-default',
  structuredProfile: { gender: '女' },
  worldbookId: 'w',
}
const picture = (size = 1) => new File([new Uint8Array(size)], 'me.png', { type: 'image/png' })

beforeEach(() => {
  // Resetting also drops the answers set by earlier tests, so the defaults have to be given again
  // below. Without a list, `items` would become undefined after a reload.
  vi.resetAllMocks()
  rest.listCharacters.mockResolvedValue([])
  // Offline on purpose: a persona that was saved or deleted must count as such even when the
  // refresh after it fails.
  refreshMe.mockRejectedValue(new Error('offline'))
})

// The first three rows are refused by `saveFormProblem`, before saving starts. The last two pass
// it and fail later, inside the `try`: one for the missing world, one when the 3 MB picture is
// prepared. The summary is a single character over its limit.
test.each([
  ['a blank name', { displayName: ' ' }, null, '名称不能为空'],
  ['no template', { editorTemplateKey: undefined }, null, '编辑模板缺失，请刷新后重试'],
  [
    'a long summary',
    { structuredProfile: { role_summary: 'a'.repeat(5001) } },
    null,
    '角色设定请控制在 5000 字以内',
  ],
  ['no world', { worldbookId: null }, null, '请选择归属世界'],
  ['a large picture', {}, picture(3 * 1024 * 1024), '图片过大，请换一张'],
])('a new persona with %s is not sent', async (_name, given, avatar, text) => {
  const manager = useCharacterManager('persona')
  expect(await manager.saveCharacter('create', { ...form, ...given }, avatar)).toBe(false)
  expect(manager.errorMsg.value).toBe(text)
  expect(rest.createWithOptionalAvatarFromEditor).not.toHaveBeenCalled()
})

test('a persona whose picture was refused is handed on, so that nobody makes a second one', async () => {
  const manager = useCharacterManager('persona')
  const made = { id: 'p', displayName: '小满' } as Character
  // Rejects once; the second save gets undefined from the mock, which counts as success because
  // `create` ignores the answer.
  rest.createWithOptionalAvatarFromEditor.mockRejectedValueOnce(
    new AvatarNotSavedError('角色已创建', made, 'busy'),
  )
  rest.listCharacters.mockResolvedValue([made])
  expect(await manager.saveCharacter('create', form, picture())).toBe(false)
  const { errorMsg, items, saving, createdWithoutAvatar } = manager
  // The list is reloaded although the save failed, since the character exists, and the message has
  // to outlive that reload, which clears `errorMsg`.
  expect([errorMsg.value, items.value, saving.value]).toEqual(['角色已创建：请稍后重试', [made], false])
  expect(createdWithoutAvatar.value).toEqual(made)
  await manager.saveCharacter('create', form)
  // A new save forgets the character handed on by the one before.
  expect(createdWithoutAvatar.value).toBeNull()
})

test('what another surface tells the user leaves no second text', async () => {
  const manager = useCharacterManager('npc')
  rest.createWithOptionalAvatarFromEditor.mockRejectedValue(new Error(SAVE_BLOCKED_MESSAGE))
  // The words sheet speaks for this failure, so the result names it and `errorMsg` stays empty.
  expect(await manager.saveCharacter('create', form)).toBe('sensitive')
  expect(manager.errorMsg.value).toBe('')
})

test('an edit sends what belongs to its kind, and a new picture rather than none', async () => {
  const npc = useCharacterManager('npc')
  const options = { clearAvatar: true, keepStoredRelationship: true }
  // No picture here, so `clearAvatar` takes effect; the next edit brings one, which overrules the
  // same option.
  await npc.saveCharacter('edit', { ...form, cultivationType: 'cultivate' }, null, 'a', options)
  await npc.saveCharacter('edit', form, picture(), 'a', options)
  await useCharacterManager('persona').saveCharacter('edit', { ...form, ttsVoiceId: 'v' }, null, 'p')
  // The update is the second argument, after the character's id.
  const sent = rest.updateWithOptionalAvatarFromEditor.mock.calls.map(([, update]) => update as object)
  expect(sent[0]).toMatchObject({
    avatarObjectKey: null,
    keepStoredRelationship: true,
    cultivationType: 'cultivate',
  })
  expect(sent[1]).not.toHaveProperty('avatarObjectKey')
  // The voice `v` was given, but a persona's update sends null in its place.
  expect(sent[2]).toMatchObject({ ttsVoiceId: null })
  expect(sent[2]).not.toHaveProperty('cultivationType')
})

test('a character goes only after a yes', async () => {
  const { removeCharacter } = useCharacterManager('persona')
  // `map` starts both removals before either is answered, so each answer has to reach its own
  // question.
  const answers = [false, true].map(async (answer) => {
    const removed = removeCharacter({ id: 'p', displayName: '小满' })
    await vi.waitFor(() => expect(dialogState.title).toBe('删除身份？'))
    resolveDialog(answer)
    return removed
  })
  expect(await Promise.all(answers)).toEqual([false, true])
  // One call for two questions: the no deleted nothing.
  expect(rest.deleteCharacter).toHaveBeenCalledTimes(1)
})

// The deletion fails in each row, and the list decides what that meant. A list without `p` proves
// that it went through; a list with it, or no list, leaves the failure standing.
test.each([
  ['is still there', () => Promise.resolve([{ id: 'p' }]), false],
  ['is gone', () => Promise.resolve([]), true],
  ['can’t be looked for', () => Promise.reject(new Error('offline')), false],
])('a deletion without an answer, when the character %s', async (_name, list, removed) => {
  const { removeCharacter, errorMsg } = useCharacterManager('persona')
  rest.deleteCharacter.mockRejectedValue(new Error('late'))
  rest.listCharacters.mockImplementation(list)
  const removing = removeCharacter({ id: 'p', displayName: '小满' })
  // `removeCharacter` asks before it first yields, so the question can be answered at once.
  resolveDialog(true)
  expect(await removing).toBe(removed)
  // When the list fails too, the user reads the deletion's `late`, not the list's `offline`.
  expect(errorMsg.value).toBe(removed ? '' : 'late')
})

test("only the user's own personas are loaded by name", async () => {
  const { loadCurrentIdentity, identity, errorMsg } = useCurrentIdentity()
  const persona = { id: 'p', characterType: 'persona', ownerUserId: 'anna' }
  rest.getCharacter.mockResolvedValue(persona)
  // No id is given, so the active `p` is loaded.
  expect(await loadCurrentIdentity()).toEqual(persona)
  for (const given of [{ characterType: 'npc' }, { ownerUserId: 'bob' }]) {
    rest.getCharacter.mockResolvedValue({ ...persona, ...given })
    expect(await loadCurrentIdentity('x')).toBeNull()
    // A refusal also clears the persona that the first load had left in `identity`.
    expect([identity.value, errorMsg.value]).toEqual([null, '无法编辑这个面具的资料'])
  }
})
