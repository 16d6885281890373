/*
 * Changes what characters may do of their own accord, first for all of them in the settings and
 * then for a single one from its chat. Both tests make their changes through the screens, load the
 * app anew and read the same controls again, so a value that lived only in the page would be
 * noticed.
 */
import { expect, test } from '@playwright/test'
import { newUser } from './fixtures'

test('the user decides what characters do unasked, and when they keep quiet', async ({ page }) => {
  await newUser(page)
  await page.goto('/app/?shell=android')
  const openSettings = async () => {
    await page.getByRole('button', { name: '设置' }).last().click()
    await page.getByRole('button', { name: '允许主动行为' }).click()
  }
  await openSettings()
  const chats = page.getByRole('switch', { name: '主动聊天' })
  await chats.click()
  // Switching off takes effect only after this confirmation.
  await page.getByRole('button', { name: '确认', exact: true }).click()
  await expect(chats).not.toBeChecked()

  // The pattern fixes only the start of the name, so the locator still finds the button after the
  // hours in it have changed.
  const hours = page.getByRole('button', { name: /^勿扰时间/ })
  await hours.click()
  await page.getByRole('button', { name: '从 23:00' }).click()
  await page.locator('input[type=time]').fill('22:30')
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(page.getByRole('button', { name: '从 22:30' })).toBeVisible()
  await page.goBack()
  await expect(hours).toContainText('22:30—06:00')

  // Discards what the page holds in memory; what shows afterwards must have been stored.
  await page.reload()
  await openSettings()
  await expect(chats).not.toBeChecked()
  await expect(hours).toContainText('22:30—06:00')
})

test('a character comes as often as the user likes', async ({ page }) => {
  await newUser(page)
  const openBehaviour = async () => {
    await page.goto('/app/')
    await page.getByRole('button', { name: /周屿/ }).first().click()
    await page.getByRole('button', { name: '聊天信息' }).click()
    await page.getByRole('button', { name: /^允许主动行为/ }).click()
  }
  await openBehaviour()
  const often = page.getByRole('button', { name: /^行为频次/ })
  const letters = page.getByRole('switch', { name: '主动来信' })
  await expect(often).toContainText('自然')
  await often.click()
  await page.getByRole('button', { name: /^经常/ }).click()
  await expect(often).toContainText('经常')
  await letters.click()
  // The next step loads the app anew, so the test first waits until the switch can be used again.
  await expect(letters).toBeEnabled()

  await openBehaviour()
  await expect(often).toContainText('经常')
  await expect(letters).toBeChecked()
})
