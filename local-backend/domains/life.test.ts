// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import { CharacterMomentApi } from '@/characters/life/data/character-moment-api'
import { RelationshipProgressionApi } from '@/characters/life/data/relationship-progression-api'
import type { LocalBackend } from '../server'
import { signUp, startLocalServer } from '../test-server'

const origin = 'http://phone.test'
/**
 * Both clients read `token` through a closure at the moment of each call, so `meetFriends` can
 * switch the signed-in user by assigning it, without new clients.
 */
let token = ''
const moments = new CharacterMomentApi(origin, () => token)
const bonds = new RelationshipProgressionApi(origin, () => token)

let local: LocalBackend

/** The app's own clients against the real routes. */
beforeEach(() => {
  local = startLocalServer()
  // The clients and the bare `fetch` calls below share this stub, which hands each request to the
  // backend of the current test. `local` is looked up per call, so a fresh server from
  // `beforeEach` is picked up by itself.
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => local.fetch(new Request(url, init)))
})

async function meetFriends(username: string) {
  const person = await signUp(local, username)
  const { userId, ask, signal } = person
  token = person.token
  const initiatorVirtualAccountId = await person.addPersona()
  const { items } = await ask<{ items: { id: string }[] }>('GET /v1/characters?characterType=npc')
  // Picks the first and third npc by their place in the answer, so the order of that list matters
  // here.
  const [linxia, , mia] = items.map(({ id }) => id) as [string, string, string]
  const say = async (userText: string) => {
    // With `count: 0` the fill route serves here for the conversation id that it answers; the
    // words themselves go out by the signal after it.
    const { conversationLocalId } = await ask('POST /local/chat/fill', { userId, count: 0 })
    await signal('rerazozivuriv.message', { conversationLocalId, initiatorVirtualAccountId, userText })
  }
  return { userId, linxia, mia, say, ask }
}

/**
 * Work put off by the server runs on real timers in this file, so 20 ms must go by before its
 * results are looked at.
 */
const soon = () => new Promise((resolve) => setTimeout(resolve, 20))

test('a moment comes when it is asked for, and its photo, voice and translation after it', async () => {
  const { userId, mia, ask } = await meetFriends('anna')
  expect(await moments.fetchMomentState(mia)).toMatchObject({ moment: null, pendingRefresh: false })
  expect(await moments.ensureToday(mia)).toEqual({ skipped: false })
  expect(await moments.fetchMomentState(mia)).toMatchObject({ pendingRefresh: true })
  await soon()
  expect(await moments.ensureToday(mia)).toMatchObject({ skipped: true, reason: 'already_current' })
  const { currentRecordId: first, currentThought } = (await moments.fetchMoment(mia))!

  // `toMatchObject` compares array lengths too: after `ensureToday` and two equal taps there are
  // just two records, so the taps add one between them.
  for (const event of ['tap', 'tap']) {
    await moments.refresh(mia, event)
    await soon()
  }
  const records = await moments.fetchRecords(mia)
  expect(records).toMatchObject([{ isUnread: true }, { recordId: first, isUnread: true }])
  expect(records[0]!.currentThought).not.toBe(currentThought)
  // The older of two unread records is read, which leaves a count of 1. The id `unknown` gets no
  // entry in the summary and causes no error.
  await moments.markRecordRead(mia, first!)
  expect(await moments.fetchUnreadSummary([mia, 'unknown'])).toMatchObject([
    { characterId: mia, unreadCount: 1 },
  ])

  // The prepared failure is used up by one request: the first photo call is blocked, and the same
  // call right after it completes.
  const failure = { userId, part: 'photo', outcome: 'blocked', errorCode: 'caption_empty' }
  await ask('POST /local/moments/next', failure)
  expect(await moments.requestPhoto(mia, first!)).toMatchObject({
    status: 'blocked',
    errorCode: 'caption_empty',
  })
  const photo = await moments.requestPhoto(mia, first!)
  expect(photo.status).toBe('completed')
  expect((await fetch(origin + photo.imageUrl)).headers.get('content-type')).toBe('image/svg+xml')
  const audio = await moments.requestVoice(mia, first!)
  expect((await fetch(origin + audio.audioUrl)).headers.get('content-type')).toBe('audio/wav')
  expect((await moments.requestInnerVoiceZh(mia, first!)).text).toMatch(/\p{Script=Han}/u)
  await expect(moments.requestPhoto(mia, 'gone')).rejects.toMatchObject({
    code: 'character_moment_record_not_found',
  })
})

test('talking brings people closer, for each persona and character apart', async () => {
  const { linxia, mia, say } = await meetFriends('anna')
  expect(await bonds.fetchNpcBondChanges(linxia)).toMatchObject({
    status: 'ready',
    items: [],
    nextCursor: null,
  })
  // Six messages are enough for two bond changes, one of which lifts the level from 1 to 2, and
  // for one moment that nobody asked for.
  for (const text of ['今天好累', '想你了', '晚安', '早呀', '谢谢你', '在干嘛']) await say(text)
  await soon()
  expect(await moments.fetchRecords(linxia)).toHaveLength(1)
  const { items } = await bonds.fetchNpcBondChanges(linxia)
  expect(items).toMatchObject([
    { level: null },
    { level: { from: 1, to: 2 }, changeVoice: expect.any(String) },
  ])
  const { bond, attributes } = await bonds.fetchNpcBond(linxia)
  // The experience equals the sum of both deltas, so the bond started from nothing and no change
  // is missing from the list.
  expect(bond).toMatchObject({ level: 2, experience: items[0]!.bondDelta! + items[1]!.bondDelta! })
  expect(attributes.find(({ attributeKey }) => attributeKey === 'kinship')?.experience).toBe(3)
  // Nobody spoke with the second friend, whose level stays 1: progress isn't shared among the
  // characters of one user.
  expect((await bonds.fetchNpcLevels([linxia, mia])).items.map(({ level }) => level)).toEqual([2, 1])

  // This signs up a second user and swaps `token`, so the calls below ask for the first user's
  // character as somebody else and must be refused.
  await meetFriends('stranger')
  await expect(bonds.fetchNpcBond(linxia)).rejects.toThrow('relationship_npc_not_found')
  await expect(moments.fetchMoment(linxia)).rejects.toThrow()
})
