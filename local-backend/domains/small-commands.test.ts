// @vitest-environment node
import { afterEach, beforeEach, expect, test } from 'vitest'
import { sendTextMessage } from '@/apps/chat/data/actions/sending'
import { reminderCommandText, type ReminderRepeat } from '@/apps/chat/room/small-commands/reminder-wording'
import { nextTime, readReminder } from '../chat/reminder-sentence'
import { TestPhone } from '../chat/test-phone'

let phone: TestPhone
beforeEach(async () => (phone = await TestPhone.signUp()))
afterEach(() => phone.close())

test('characters do what the small commands ask', async () => {
  const page = await phone.openPage()
  // Asks for the messages anew on each poll, since answers come some time after the command.
  const kindsOf = async () =>
    (await phone.messages()).filter(({ side }) => side === 'npc').map(({ messageKind }) => messageKind)
  const say = (text: string) => sendTextMessage(page, phone.chatId, text)
  await say('发语音')
  await expect.poll(kindsOf).toContain('voice')
  await say('转我一点')
  await expect.poll(kindsOf).toContain('transfer')
  await say('我饿了')
  await expect.poll(kindsOf).toContain('tarvo_progress_card')
  await say(reminderCommandText(new Date(), '喝水', new Date(), 'none'))
  // Only the character's lines count. The user's own command holds the word too and would satisfy
  // the check by itself.
  const texts = async () =>
    (await phone.messages())
      .filter(({ side }) => side === 'npc')
      .map(({ body }) => body)
      .join()
  await expect.poll(texts).toContain('喝水')
})

test('a reminder is due at the time that its sentence names', () => {
  // Months count from zero, so this is 1 October 2026, a Thursday, at 20:32.
  const now = new Date(2026, 9, 1, 20, 32)
  // Writes the sentence with the app's wording and reads it back with the backend's reader, so the
  // two have to agree.
  const due = (at: Date, repeat: ReminderRepeat) => {
    const reminder = readReminder(reminderCommandText(at, '喝水', now, repeat), now)
    return reminder && [new Date(reminder.at), reminder.what]
  }
  const at = (month: number, day: number, hour: number, minute: number) =>
    new Date(2026, month, day, hour, minute)
  // Three minutes ahead, just after midnight, the next noon, and a day in another month.
  for (const time of [at(9, 1, 20, 35), at(9, 2, 0, 5), at(9, 2, 12, 30), at(11, 25, 14, 55)]) {
    expect(due(time, 'none')).toEqual([time, '喝水'])
  }
  // Chosen for a later day, it begins with the next one that fits.
  expect(due(at(9, 9, 9, 0), 'daily')).toEqual([at(9, 2, 9, 0), '喝水'])
  // 15 October is a Thursday as well. Today's 20:00 has passed at 20:32, so the first one is 8
  // October.
  expect(due(at(9, 15, 20, 0), 'weekly')).toEqual([at(9, 8, 20, 0), '喝水'])
  const weekly = { at: at(9, 1, 20, 0).getTime(), repeat: 'weekly', what: '' } as const
  // Steps of a week from 1 October give 8, 15 and 22; the first after the 20th is the 22nd.
  expect(nextTime(weekly, at(9, 20, 0, 0).getTime())).toBe(at(9, 22, 20, 0).getTime())
  // A request without a time is no reminder, nor is a greeting.
  expect([readReminder('提醒我喝水'), readReminder('你好')]).toEqual([null, null])
})
