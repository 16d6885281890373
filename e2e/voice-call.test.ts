import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

// Granted beforehand, because a permission prompt would stall the call.
test.use({ permissions: ['microphone'] })

/** The phone has written down what the user said. */
const say = (page: Page, text: string) =>
  page.evaluate((said) => {
    // The cast is needed as the window type does not know this property. The text arrives as an
    // argument since the callback runs in the page, outside the test's scope.
    const { localPhone } = window as unknown as {
      localPhone: { emit(plugin: string, event: string, data: object): boolean }
    }
    // isFinal marks the sentence as complete rather than an interim guess that may still change.
    const payload = { type: 'phone_heard', text: said, isFinal: true }
    localPhone.emit('RealtimeVoice', 'voiceControl', { payload })
  }, text)

test('a character calls, and both talk until the user hangs up', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  await page.goto('/app/?shell=android')
  await page.locator('.conversation-row', { hasText: '林夏' }).waitFor()
  await page.request.post('/local/calls/ring', { headers, data: { userId } })
  await page.getByRole('button', { name: '查看来电' }).click()
  const call = page.getByRole('main', { name: '语音通话' })
  await expect(call.getByText('对方邀请语音通话')).toBeVisible()
  await call.getByRole('button', { name: '接听' }).click()
  // The assertion retries until the text fits, so 00:02 proves that the timer runs and not merely
  // that it is shown.
  await expect(call.getByRole('timer')).toHaveText('00:02')

  // The character has greeted, hears the user and answers.
  await expect(call.locator('.call-avatar.is-listening')).toBeVisible()
  // Sent after the listening state has been seen; words that came during the greeting would test
  // something else.
  await say(page, '今天好累')
  await expect(call.locator('.call-avatar.is-speaking')).toBeVisible()
  await call.getByRole('button', { name: '挂断' }).click()
  await expect(call).toBeHidden()
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await expect(page.getByText(/通话时长 00:\d\d/)).toBeVisible()
})

test('the user calls, records, keeps quiet company for a while and talks again', async ({ page }) => {
  await newUser(page)
  await page.goto('/app/?shell=android')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await page.getByRole('banner').getByRole('button', { name: '语音通话' }).click()
  await page.getByRole('button', { name: '知道了' }).click()
  const call = page.getByRole('main', { name: '语音通话' })
  await expect(call.getByText('等待对方接受邀请')).toBeVisible()
  await expect(call.getByRole('timer')).toBeVisible()
  await call.getByRole('button', { name: '录音' }).click()

  await call.getByRole('button', { name: '一起' }).click()
  await page.getByRole('button', { name: '知道了' }).click()
  await expect(call.getByText('正在和你一起呆着')).toBeVisible()
  // boundingBox gives null for an element that is not visible, and the assertion mark relies on
  // the button being on screen.
  const { x, y, width, height } = (await call.getByRole('button', { name: '滑动退出' }).boundingBox())!
  await page.mouse.move(x + width / 2, y + height / 2)
  await page.mouse.down()
  // The drag needs intermediate moves to count as a slide. With x at 300 and a width of 60 it
  // starts at 330 and ends at 100, in five moves of 46 pixels.
  await page.mouse.move(x - 200, y + height / 2, { steps: 5 })
  await page.mouse.up()
  // Recording was started before the quiet part, so a pause button here means that it is still
  // running after the return.
  await expect(call.getByRole('button', { name: '暂停录音' })).toBeVisible()
  await expect(call.getByText('正在重新连接…')).toBeHidden()

  await call.getByRole('button', { name: '挂断' }).click()
  await expect(page.getByText('录音已保存在本设备，点击消息可回看')).toBeVisible()
  await expect(page.getByText(/通话时长 00:\d\d/)).toBeVisible()
})
