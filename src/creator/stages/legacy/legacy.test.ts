/*
 * Covers the typing of ready texts in the mounted step view, the blocks of the story and the
 * suggested names. The first test goes through the page as a user would, while the others call the
 * functions directly. Timers are faked so that typing can be run forward, and after each test the
 * page is unmounted before the real timers return.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testField } from '@/characters/data/test-field'
import { mountOnPage, testFlow } from '../archive/test-flow'
import CreateStepView from './CreateStepView.vue'
import { suggestNames } from './name-suggestions'
import { useStoryBlocks } from './use-story-blocks'

const story = testField('role_summary', { inputType: 'textarea' })
let page: ReturnType<typeof mountOnPage> | undefined

beforeEach(() => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }))
afterEach(() => {
  page?.unmount()
  vi.useRealTimers()
})

test('a ready text is typed, replaced by the next, and never in place of the user’s own', async () => {
  const rp = testFlow([story], { gender: '女' })
  page = mountOnPage(CreateStepView, { rp, stage: 3, host: document.body, errorMessage: '' })
  const area = page.get<HTMLTextAreaElement>('textarea')
  const help = page.get('.help')
  const write = async () => {
    await help.trigger('click')
    // Enough for the pause and the letters: in `useSampleTyping`, 100 letters take 320 ms plus 99
    // steps of 14 ms, 1706 ms in all.
    await vi.advanceTimersByTimeAsync(2500)
    return area.element.value
  }
  const first = await write()
  expect(rp.text('role_summary')).toBe(`【你们之间的事】\n${first}`)
  expect(help.text()).toBe('换一个')
  const second = await write()
  // No line break means the second text took the place of the first instead of going below it.
  expect([second === first, second.includes('\n')]).toEqual([false, false])
  // From here the field holds words of the user's own, so the next text has to follow on a new
  // line.
  await area.setValue('我们是邻居。')
  expect(await write()).toMatch(/^我们是邻居。\n./)
})

test('blocks of one’s own get the next free title; some topics need an age', async () => {
  const rp = testFlow([story], { age: '18' })
  const { blocks, offered, addFree, remove } = useStoryBlocks(rp)
  expect(blocks.value.map(({ key }) => key)).toEqual(['us', 'habit', 'secret'])
  expect(offered.value.some(({ key }) => key === 'work')).toBe(false)
  // An age that can't be read as a number rules out no topic.
  rp.setField('age', '不知道')
  expect(offered.value.some(({ key }) => key === 'work')).toBe(true)
  const [first, second] = [addFree(), addFree()]
  expect([first, second]).toEqual(['custom:其他设定', 'custom:其他设定 2'])
  // The title set free is used again before any higher number, although the second block still
  // stands.
  remove(first)
  expect(addFree()).toBe(first)
  // Blocks without text leave nothing in the stored description.
  expect(rp.text('role_summary')).toBe('')
  await flushPromises()
})

test('names fit the gender and aren’t the current one', () => {
  // A fixed `random` makes the choice repeatable, so the second call would offer the same first
  // name again if it weren't excluded.
  const men = suggestNames('男', '', () => 0)
  const next = suggestNames('男', men[0]!, () => 0)
  expect([men.length, new Set(men).size, next.includes(men[0]!)]).toEqual([9, 9, false])
  expect(suggestNames('女', '').some((name) => men.includes(name))).toBe(false)
})
