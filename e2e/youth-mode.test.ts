/*
 * Takes youth mode through its whole course: a guardian sets a PIN, the lock survives a reload,
 * one story stays readable, a wrong PIN is refused and the right one frees the phone. The last
 * step checks that pushed notices arrive again after unlocking.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

/**
 * Narrows a search to the active frame of the view stack, so that buttons in other frames don't
 * match.
 */
const front = (page: Page) => page.locator('.stack-viewport__frame.is-active')
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

test('a guardian locks the phone, which keeps some stories, and frees it with the PIN', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.goto('/app/?shell=android')
  await front(page).getByRole('button', { name: '设置' }).click()
  await front(page).getByRole('button', { name: '未成年人模式' }).click()
  await expect(page.getByLabel('密码（4–6 位数字）').getByRole('textbox')).toBeFocused()
  // The PIN 246810 twice in one go: the first six digits fill the focused field, the rest its
  // repetition, so focus has to move on by itself.
  await page.keyboard.type('246810246810')
  await button(page, '开启未成年人模式').click()
  await button(page, '确定开启').click()
  const locked = page.getByRole('heading', { name: '未成年人模式已开启' })
  await expect(locked).toBeVisible()
  await page.reload()

  await button(page, '未成年基础功能').click()
  await button(page, '故事会').click()
  await button(page, /^励志小屋/).click()
  await button(page, '磨刀石').click()
  await expect(page.getByText('师傅没说话')).toBeVisible()
  for (const _view of ['chat', 'contacts', 'desk']) await page.keyboard.press('Escape')

  await button(page, '关闭未成年人模式').click()
  await expect(page.getByRole('textbox', { name: '输入密码' })).toBeFocused()
  await page.keyboard.type('1234')
  await page.keyboard.press('Enter')
  await expect(page.getByText('监护人密码错误，请重试')).toBeVisible()
  // Puts the cursor back on the first digit, so that the right PIN is typed from the start.
  await button(page, '第 1 位').click()
  await page.keyboard.type('246810')
  await page.keyboard.press('Enter')
  await expect(front(page).getByRole('button', { name: '设置' })).toBeVisible()
  // The line to the server is open again.
  await expect(async () => {
    // toPass runs the whole block again on failure, so each round causes a new notice and waits
    // one second for it.
    await page.request.post('/local/bonds/grow', { data: { userId } })
    await expect(page.getByText(/羁绊 \+\d/)).toBeVisible({ timeout: 1000 })
  }).toPass()
})
