/*
 * Drives the mounted panel the way a user would, by tapping buttons and typing, and checks what
 * reaches a fake sender and what stays in localStorage. Time is faked, so the pause before a save
 * and the lifetime of a draft pass without waiting. Each test gets empty storage with the intro
 * marked as seen, and has to set up whatever else it needs before it mounts.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { dialogState, resolveDialog } from '@/ui/dialog/use-dialog'
import WechatMemorySuppressionCommandPanel from './WechatMemorySuppressionCommandPanel.vue'

const DRAFT = 'rerazozivuriv.small_command.draft.v1:dm:me:ann'
const INTRO = 'rerazozivuriv.small_command.intro_v2'
let leave = () => {}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 9, 1, 19) })
  localStorage.clear()
  localStorage.setItem(INTRO, '1')
})
afterEach(() => {
  // Unmounting comes before the real timers return, because it can cancel a pending save or stamp
  // a draft with the faked time.
  leave()
  vi.useRealTimers()
})

function openPanel(isSendable = true) {
  const sender = {
    submit: vi.fn((_text: string) => isSendable),
    submitRemindMe: vi.fn((_text: string) => isSendable),
    submitTransferMe: vi.fn(),
    submitVoiceCallRequest: vi.fn(),
  }
  const panel = mount(WechatMemorySuppressionCommandPanel, {
    props: { conversationLocalId: 'dm:me:ann', sender },
  })
  leave = () => panel.unmount()
  const tap = (text: string) =>
    panel
      .findAll('button')
      .find((button) => (button.attributes('aria-label') ?? button.text()).includes(text))!
      .trigger('click')
  return { panel, sender, tap, handle: panel.vm as unknown as { reset(): void } }
}

test('a topic that was left stands in the form for half an hour', async () => {
  const first = openPanel()
  await first.tap('不要提起')
  await first.panel.get('input').setValue('前任')
  first.handle.reset()
  leave()

  const second = openPanel()
  await nextTick()
  expect(second.panel.get('input').element.value).toBe('前任')
  await second.tap('返回')
  expect(second.panel.text()).toContain('还有未发送的话题')
  leave()

  // Unmounting has just saved the topic again, so the half hour counts from there, and 31 minutes
  // are past it.
  vi.setSystemTime(Date.now() + 31 * 60_000)
  expect(openPanel().panel.text()).not.toContain('还有未发送')
  expect(localStorage.getItem(DRAFT)).toBeNull()
})

test('what could not be sent stays in its form, and goes once it was', async () => {
  const { panel, sender, tap } = openPanel(false)
  await tap('不要提起')
  await panel.get('input').setValue('前任吧')
  await tap('发送')
  // The particle 吧 is dropped from the sentence but stays in the field, which keeps what was
  // typed.
  expect(sender.submit).toHaveBeenCalledWith('不要再提前任')
  expect(panel.get('input').element.value).toBe('前任吧')
  vi.advanceTimersByTime(300)
  expect(localStorage.getItem(DRAFT)).toContain('前任吧')

  sender.submit.mockReturnValue(true)
  await tap('发送')
  // Gives a save that was still pending the time to run; it must not bring the sent draft back.
  vi.advanceTimersByTime(300)
  expect([panel.find('input').exists(), localStorage.getItem(DRAFT)]).toEqual([false, null])
})

test('a reminder is sent as one sentence, with the time that was chosen before', async () => {
  const plannedAt = new Date(2026, 9, 2, 20).toISOString()
  const draft = { terms: [], draft: '', plannedAt, repeat: 'daily', lastView: 'form', updatedAt: Date.now() }
  // Only the topic form uses the bare key; the reminder form adds its id.
  localStorage.setItem(`${DRAFT}:remind_me`, JSON.stringify(draft))
  const { panel, sender, tap } = openPanel()
  expect(panel.text()).toContain('还有未发送的提醒')
  await tap('提醒我')
  expect(panel.get('.time').text()).toContain('每天晚上八点')
  await panel.get('input').setValue('吃药')
  await tap('发送')
  expect(sender.submitRemindMe).toHaveBeenCalledWith('每天晚上八点提醒我吃药')
})

test('the other commands go out at a tap, and the first visit is explained once', async () => {
  localStorage.removeItem(INTRO)
  const { sender, tap } = openPanel()
  await nextTick()
  expect(dialogState.title).toBe('小指令可以引导角色的行为。')
  resolveDialog(true)
  await vi.waitFor(() => expect(localStorage.getItem(INTRO)).toBe('1'))
  await tap('转我一点')
  await tap('给我打语音')
  await tap('发朋友圈')
  // Sends nothing itself but opens the three voice choices, where 正常回 is found.
  await tap('发语音')
  await tap('正常回')
  expect(sender.submitTransferMe).toHaveBeenCalledOnce()
  expect(sender.submitVoiceCallRequest).toHaveBeenCalledOnce()
  expect(sender.submit.mock.calls).toEqual([['发个朋友圈'], ['可以打字了']])
})
