/*
 * Runs the sheets and their composables against a real flow state built by testFlow, and checks
 * what ends up in the profile, the account library and the toast. Each test starts signed in as
 * `u` with a fetch that fails, so saves to the account can't succeed and what was written stays in
 * local storage. The composables run in a scope that is stopped afterwards, which ends their
 * watchers before the next test.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { testField } from '@/characters/data/test-field'
import { setAuthSession } from '@/platform/auth-session'
import { applyMeFromLoginResponse, clearMeUser } from '@/platform/me-record'
import { globalToast } from '@/ui/toast/global-toast'
import { readWriterCustomLibrary } from '../../../data/customs/writer-customs'
import { mountOnPage, testFlow } from '../test-flow'
import AgeBirthdaySheet from './AgeBirthdaySheet.vue'
import MbtiOptionSheet from './MbtiOptionSheet.vue'
import { scrollIntoContainerView } from './selected-option-scroll'
import { useCareerHobby } from './use-career-hobby'
import { usePersonalityChoice } from './use-personality-choice'
import WriterGenericFieldSheet from './WriterGenericFieldSheet.vue'

const fields = [
  testField('occupation', { inputType: 'tags', options: ['医生'], label: '职业' }),
  testField('hobbies', { inputType: 'tags', label: '爱好' }),
  testField('personality', { options: ['冷静', '爱笑', '嘴硬'] }),
]
const library = () => readWriterCustomLibrary('u')
let scope = effectScope()
/**
 * A stopped scope can't run anything, so beforeEach makes a new one for every test and this reads
 * the variable anew at each call.
 */
const inScope = <Result>(work: () => Result): Result => scope.run(work)!
const tap = async (text: string) => {
  const buttons = [...document.querySelectorAll<HTMLElement>('.cw-bottom-sheet button')]
  // The first button whose text contains the words is taken, so the words have to be distinct
  // within the sheet.
  buttons.find((each) => each.textContent?.includes(text))!.click()
  await flushPromises()
}

beforeEach(() => {
  scope = effectScope()
  setAuthSession({ accessToken: 't', userId: 'u' })
  applyMeFromLoginResponse({ user: { id: 'u', displayName: 'U' } }, 'u')
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
})
afterEach(() => {
  scope.stop()
  clearMeUser()
  setAuthSession(null)
  localStorage.clear()
  vi.unstubAllGlobals()
  document.body.replaceChildren()
})

test('an own occupation is kept for the next character, one that the form has is only chosen', async () => {
  const rp = testFlow(fields)
  const first = inScope(() => useCareerHobby({ rp, kind: 'occupation' }, () => true))
  expect(await first.add(' 船长 ')).toBe('船长')
  // A preset is chosen but doesn't join the own values, hence null instead of the text.
  expect(await first.add('医生')).toBeNull()
  expect(globalToast.message).toBe('已选中预设：医生')
  expect(rp.occupationValues).toEqual(['船长', '医生'])
  await flushPromises()
  expect(library().occupation.map(({ text }) => text)).toEqual(['船长'])

  const next = testFlow(fields)
  const second = inScope(() => useCareerHobby({ rp: next, kind: 'occupation' }, () => true))
  // The second character finds the word through the account library alone: it is offered, but not
  // chosen.
  expect([second.own.value, second.isSelected('船长')]).toEqual([['船长'], false])
  second.remove('船长')
  expect(second.own.value).toEqual([])
  // The toast waits for the failed request, while the list is already empty when `remove` returns.
  await vi.waitFor(() => expect(globalToast.message).toBe('没能保存到账号，已留在本机'))
})

test('a hobby under another name goes from there', () => {
  const rp = testFlow(fields, { hobbies: ['看海'], habit_tags: ['早起'] })
  const choice = inScope(() => useCareerHobby({ rp, kind: 'hobbies', extraSelected: ['早起'] }, () => true))
  // 看海 comes from the profile's hobbies and 早起 from extraSelected, in that order.
  expect(choice.own.value).toEqual(['看海', '早起'])
  choice.toggle('早起')
  expect(rp.profile).toMatchObject({ hobbies: ['看海'], habit_tags: [] })
})

test('one or two ready personalities, or one of one’s own', async () => {
  const rp = testFlow(fields, { personality: '话很少', personality_note: '记性好' })
  const choice = inScope(() => usePersonalityChoice(rp, () => true))
  const [kept] = choice.drafts.value.entries
  // Both profile fields are joined by a line break into one text, which is no preset and so
  // becomes a selected entry.
  expect(kept?.text).toBe('话很少\n记性好')
  expect(choice.drafts.value.selectedId).toBe(kept?.id)

  for (const value of ['冷静', '爱笑', '嘴硬']) choice.togglePreset(value)
  expect(globalToast.message).toBe('仅支持同时选择两种性格')
  // The third pick is refused as a whole, so the text still has the first two and the note has
  // been emptied.
  expect(rp.profile).toMatchObject({ personality: '爱笑、冷静', personality_note: '' })
  expect(choice.drafts.value).toEqual({ entries: [kept], selectedId: null })

  // One character over the limit of 300.
  expect(choice.saveEntry(null, 'x'.repeat(301))).toBe(false)
  expect(choice.saveEntry(null, '爱讲冷笑话')).toBe(true)
  expect([choice.picks.value, rp.text('personality')]).toEqual([[], '爱讲冷笑话'])
  await flushPromises()
  expect(rp.personalityDrafts.entries).toEqual([kept]) // the account has the other one
  const { selectedId } = choice.drafts.value
  // Editing the selected entry also rewrites the profile's text; removing it below empties the
  // text and the library.
  choice.saveEntry(selectedId, '很爱讲冷笑话')
  expect(rp.text('personality')).toBe('很爱讲冷笑话')
  choice.removeEntry(selectedId!)
  expect([rp.text('personality'), library().personality]).toEqual(['', []])
})

test('an age goes with a birthday that its year has', async () => {
  // Only Date is faked, so the real timers behind flushPromises go on working. On 1 June 2026
  // somebody of 21 with a birthday in February was born in 2005, which has no 29 February, so the
  // 28th is expected.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 5, 1) })
  const onConfirm = vi.fn()
  const bounds = { minAge: 18, maxAge: 80, defaultAge: 20 }
  const page = mountOnPage(AgeBirthdaySheet, {
    open: true,
    age: '21',
    birthday: '02-29',
    ...bounds,
    onConfirm,
  })
  await tap('确定')
  expect(onConfirm).toHaveBeenCalledWith({ age: '21', birthYear: '2005', birthday: '02-28' })
  page.unmount()
  vi.useRealTimers()
})

test('the MBTI is stored with “完成” only, and tapped away by a second tap', async () => {
  const rp = testFlow([], { mbti: 'INFP' })
  const open = ref(true)
  // The sheet gets the plain value true and its request to close is ignored, so it stays open for
  // both taps.
  const page = mountOnPage(MbtiOptionSheet, { rp, open: open.value, 'onUpdate:open': () => undefined })
  await tap('小蝴蝶')
  expect(rp.text('mbti')).toBe('INFP')
  await tap('完成')
  expect(rp.text('mbti')).toBe('')
  page.unmount()
})

test('tags that somebody wrote count towards their number', async () => {
  const field = testField('tags', { inputType: 'tags', label: '标签', options: ['甲', '乙'] })
  // With these seven, 甲 is the eighth tag and still fits; 乙 would be the ninth and is refused.
  const rp = testFlow([field], { tags: ['一', '二', '三', '四', '五', '六', '七'] })
  const page = mountOnPage(WriterGenericFieldSheet, { rp, field, open: true })
  await tap('甲')
  await tap('乙')
  expect(globalToast.message).toBe('标签最多选 8 个')
  expect(rp.profile.writer_custom_profile_tags).toHaveLength(7)
  page.unmount()
})

test('scrolls no further than to what is asked for', () => {
  const container = document.createElement('div')
  const option = container.appendChild(document.createElement('button'))
  const scrollTo = vi.fn()
  const place = (top: number, height: number) => () => ({ top, bottom: top + height, height }) as DOMRect
  const size = { clientHeight: 100, scrollHeight: 400, scrollTop: 50, clientTop: 0 }
  // clientHeight and scrollHeight have no setter, so they are defined on the element itself. The
  // visible area runs from 10 to 110.
  for (const [key, value] of Object.entries(size)) Object.defineProperty(container, key, { value })
  Object.assign(container, { scrollTo, getBoundingClientRect: place(10, 100) })
  const reveal = (top: number, mode?: 'nearest') => {
    option.getBoundingClientRect = place(top, 20)
    return scrollIntoContainerView(container, option, mode) && scrollTo.mock.lastCall?.[0].top
  }
  // An option at 60 is in view. At 110 its bottom is 20 too low, so `nearest` goes from 50 to 70,
  // while `start` moves by 100 to 150. At -90 the sum is -50 and is held at 0; at 900 it is 940
  // and is held at 400 - 100 = 300.
  expect([reveal(60), reveal(110, 'nearest'), reveal(110), reveal(-90), reveal(900)]).toEqual([
    false,
    70,
    150,
    0,
    300,
  ])
})
