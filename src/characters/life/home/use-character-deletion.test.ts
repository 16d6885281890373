/*
 * Rejects a deletion in three ways and checks which toast comes last. A follow-up lookup that ends
 * in 404 turns the failure into a success message, while a lookup that still finds the character
 * lets the original error's text through.
 */
import { expect, test, vi } from 'vitest'
import { useCharacterDeletion } from './use-character-deletion'

const rest = { deleteCharacter: vi.fn(), getCharacter: vi.fn() }
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => rest }))
// With the page not on top, a successful deletion ends before any navigation.
vi.mock('@/shell/navigation/use-is-top-page', () => ({ useIsTopPage: () => ({ value: false }) }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: toast }))

const gone = Object.assign(new Error('没有这个角色'), { status: 404 })

test.each([
  ['whose answer was lost', new Error('offline'), () => Promise.reject(gone), '角色已删除'],
  ['that was done before', gone, () => Promise.reject(gone), '角色已删除'],
  ['that was refused', new Error('删不掉'), () => Promise.resolve({}), '删不掉'],
])('a deletion %s', async (_name, failure, look, said) => {
  rest.deleteCharacter.mockRejectedValue(failure)
  rest.getCharacter.mockImplementation(look)
  await useCharacterDeletion()('id', true)
  expect(toast).toHaveBeenLastCalledWith(said)
})
