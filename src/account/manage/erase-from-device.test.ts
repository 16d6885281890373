/*
 * Stores the same kinds of data for two users, erases one of them and checks that just the other's
 * are left. The fake IndexedDB is imported first, so that it is in place before the database
 * modules load.
 */
import 'fake-indexeddb/auto'
import { expect, test } from 'vitest'
import { getChatArchiveStore } from '@/apps/chat/data/archive/kv-database'
import { commitMemoryPage, readMemoryProgress } from '@/core/sync/memory-database'
import { EPOCH_FLOOR } from '@/core/sync/sync-progress'
import { eraseFromDevice } from './erase-from-device'

test('a deleted account takes along what the device keeps of it, and nothing of anybody else', async () => {
  const archive = await getChatArchiveStore()
  const progress = { live: null, backfill: null, floor: EPOCH_FLOOR, backfillDone: true }
  for (const user of ['anna', 'ben']) {
    await archive.put(['m', user, 'va', 'chat', '1'].join('\0'), { body: 'hi' })
    await commitMemoryPage(user, [], [], progress)
    localStorage.setItem(`draft:${user}`, 'text')
  }
  // One case for each way of cleaning: a list shared by users, a record of one user, and a value
  // that names nobody.
  localStorage.setItem('waiting', JSON.stringify([{ userId: 'anna' }, { userId: 'ben' }]))
  localStorage.setItem('last', JSON.stringify({ userId: 'anna' }))
  localStorage.setItem('theme', 'dark')

  await eraseFromDevice('anna')
  expect((await archive.listPrefix('m')).map(({ key }) => key)).toEqual([
    ['m', 'ben', 'va', 'chat', '1'].join('\0'),
  ])
  expect([await readMemoryProgress('anna'), await readMemoryProgress('ben')]).toEqual([
    null,
    expect.anything(),
  ])
  // The list keeps ben's entry, while the single record goes as a whole because it is no list.
  expect({ ...localStorage }).toEqual({ 'draft:ben': 'text', waiting: '[{"userId":"ben"}]', theme: 'dark' })
})
