/*
 * Runs the first-persona maker against an in-memory server that stores a persona before its answer
 * can fail. Tests queue errors in `troubles` and account answers in `meAnswers`, then call `save`
 * repeatedly as a user would tap again. What counts is that one persona is stored and `onCreated`
 * runs once.
 */
import { expect, test, vi } from 'vitest'
import { AvatarNotSavedError } from '@/characters/data/avatar-not-saved-error'
import type { Character } from '@/characters/data/character'
import { createFirstPersonaMaker } from './first-persona'
import { emptyPersonaDraft, personaPayload } from './persona-draft'

/** A server that keeps what it creates, whatever becomes of its answers. */
function setUp() {
  const stored: Character[] = []
  const troubles: Error[] = []
  const meAnswers: (string | null)[] = []
  // Called after the change is stored, so a queued error stands for an answer lost on the way
  // back, not for a refused request.
  const answer = (persona: Character) => {
    const trouble = troubles.shift()
    if (trouble) throw trouble
    return persona
  }
  const onCreated = vi.fn()
  const make = createFirstPersonaMaker({
    rest: {
      createWithOptionalAvatarFromEditor: async (payload) => {
        const persona = { ...payload, id: `p${stored.length}` } as Character
        stored.push(persona)
        return answer(persona)
      },
      updateWithOptionalAvatarFromEditor: async (id, update) =>
        answer(Object.assign(stored.find((each) => each.id === id) as Character, update)),
      listCharacters: async () => stored,
    },
    userId: () => 'anna',
    refreshMe: async () => {
      // A queued `null` means the account doesn't know its persona yet; with an empty queue it
      // knows `p0`, the id of the first one stored.
      const activeMaskCharacterId = meAnswers.length ? (meAnswers.shift() ?? null) : 'p0'
      return { activeMaskCharacterId }
    },
    wait: async () => undefined,
    onCreated,
  })
  const save = (nickname: string) =>
    make(personaPayload({ ...emptyPersonaDraft(), nickname }, 'w', 5000), new File([], 'me.jpg'))
  return { stored, troubles, meAnswers, onCreated, save }
}

test('there is one first persona, whatever fails on the way', async () => {
  const { stored, troubles, onCreated, save } = setUp()
  // The first try stores `p0` but loses the answer. The second finds `p0` in the list and updates
  // it, with trouble over the avatar. The third updates it again, so the last nickname stands.
  troubles.push(new TypeError('Failed to fetch'))
  await expect(save('小满')).rejects.toThrow('Failed to fetch')
  troubles.push(new AvatarNotSavedError('名称与设定已保存，但头像未更新', { id: 'p0' } as Character, 'busy'))
  await expect(save('小满')).rejects.toThrow('头像未更新：请稍后重试')
  await save('满满')
  expect(stored).toMatchObject([{ displayName: '满满' }])
  expect(onCreated).toHaveBeenCalledTimes(1)
})

test('the phone opens once the account knows its persona', async () => {
  const { stored, meAnswers, onCreated, save } = setUp()
  // The third of four asks succeeds, so the queue is used up exactly.
  meAnswers.push(null, null, 'p0')
  await save('小满')
  expect(meAnswers).toEqual([])

  const later = setUp()
  // Four `null` answers use up all the asks and the save fails. The next save creates nothing
  // more: it only asks again and gets `p0`.
  later.meAnswers.push(null, null, null, null)
  await expect(later.save('小满')).rejects.toThrow('身份已创建')
  await later.save('小满')
  expect([stored.length, later.stored.length]).toEqual([1, 1])
  expect([onCreated, later.onCreated].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
})
