/*
 * Mounts the archive stage on a page and checks its random fill, its question before the user's
 * entries are replaced, and its message about missing fields. The drawing of a name is held open
 * by a promise that the test resolves itself, which lets it act while a name is on its way.
 * Timeouts are faked and moved on by hand.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testField } from '@/characters/data/test-field'
import { dialogState, resolveDialog } from '@/ui/dialog/use-dialog'
import { globalToast } from '@/ui/toast/global-toast'
import { mountOnPage, testFlow } from './test-flow'
import WriterProfileArchiveStage from './WriterProfileArchiveStage.vue'

const fields = [
  testField('personality', { options: ['冷静', '爱笑'] }),
  testField('gender', {
    inputType: 'single_select',
    options: ['男', '女', '其他'],
    label: '性别',
    required: true,
  }),
  testField('mbti', { inputType: 'single_select', options: ['INFP', 'ESTJ'], label: 'MBTI' }),
  testField('occupation', { inputType: 'tags', options: ['医生', '教师'], label: '职业' }),
]

let drawName: (name: string) => void
let page: ReturnType<typeof mountOnPage>
function open(profile = {}, unified = false) {
  // The promise stays pending until drawName is called, and a later draw replaces the resolver of
  // an earlier one.
  const rollWriterName = () => new Promise<string>((resolve) => (drawName = resolve))
  const rp = testFlow(fields, profile, { rollWriterName })
  let props = { rp, errorMessage: '', validationTarget: '', randomRequest: 0, unified }
  page = mountOnPage(WriterProfileArchiveStage, props)
  // Props are merged into the earlier ones, so a test names only what changes.
  const update = async (more: object) => {
    props = { ...props, ...more }
    await page.setProps({ given: props })
    await flushPromises()
  }
  // A roll is requested by raising the counter, since the stage has to see a new value each time.
  return { rp, update, roll: () => update({ randomRequest: props.randomRequest + 1 }) }
}
const finish = async (name: string) => {
  drawName(name)
  await vi.advanceTimersByTimeAsync(1000)
}
const question = () => document.querySelector<HTMLElement>('[aria-describedby]')
const press = async (label: string) => {
  const buttons = [...document.querySelectorAll('button')]
  buttons.find(({ textContent }) => textContent?.trim() === label)!.click()
  await flushPromises()
}

beforeEach(() => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }))
afterEach(() => {
  page.unmount()
  vi.useRealTimers()
})

test('chance writes an untouched archive at once, and asks before it replaces the user’s own', async () => {
  const { rp, roll } = open({}, true)
  await flushPromises()
  await roll()
  expect(question()).toBeNull()
  await finish('林见深')
  expect(rp.displayName).toBe('林见深')
  // The form above has no hobbies field, so a unified archive draws them from the presets, up to
  // the limit for tags.
  expect(rp.hobbies).toHaveLength(8)
  expect(new Set(rp.hobbies).size).toBe(8)

  await roll()
  // What the first roll wrote isn't the user's own, so it may be replaced without a question.
  expect(question()).toBeNull()
  await finish('沈川')
  // The typed name makes the archive the user's own, and the emptied mbti is the blank that the
  // fill has to find.
  await page.get('input').setValue('阿树')
  rp.setField('occupation', '船长')
  rp.setField('mbti', '')
  await roll()
  expect(question()).not.toBeNull()
  await press('保留已填项，补全空白')
  await vi.advanceTimersByTimeAsync(1000)
  expect([rp.displayName, rp.text('occupation')]).toEqual(['阿树', '船长'])
  expect(rp.text('mbti')).not.toBe('')

  // With the mbti filled there is nothing left to complete, so the same choice now ends in a
  // toast.
  await roll()
  await press('保留已填项，补全空白')
  expect(globalToast.message).toBe('角色档案已经填完整了')
})

test('a name typed while another is being drawn stays', async () => {
  const { rp, roll } = open()
  await flushPromises()
  await roll()
  // Set while the draw is still pending; the late result must not overwrite it.
  rp.displayName = '阿树'
  await finish('林见深')
  expect(rp.displayName).toBe('阿树')
})

test('says all that is missing and leads to the first of it', async () => {
  // Occupation is given, and of the blank fields only gender is required. The message passed in
  // names just the name, so the stage has to add the gender itself.
  const { update } = open({ occupation: '医生' })
  await update({ errorMessage: '还需要填写：名字', validationTarget: 'displayName' })
  expect(dialogState).toMatchObject({ open: true, message: '还需要填写：名字、性别' })
  resolveDialog(true)
  await flushPromises()
  expect(document.activeElement?.id).toBe('writer-character-name')
})
