/*
 * Binds a friend as the desktop pet, taps it, drags it, and checks that its place outlasts a
 * reload.
 */
import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('a friend becomes the pet, speaks when it is tapped, and stays where it is put', async ({ page }) => {
  await newUser(page)
  await openApp(page, '桌宠')
  await page.getByRole('switch', { name: '启用桌宠' }).click()
  await page.getByRole('button', { name: '选个桌宠' }).click()
  await page.getByRole('option', { name: '周屿' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('已绑定为桌宠')).toBeVisible()
  await page.goBack()

  // The name matches by part, so whatever follows the bracket in the label does not matter.
  const pet = page.getByRole('button', { name: '桌宠（' })
  await pet.click()
  await expect(pet.getByRole('status')).toBeVisible()
  const { x, y } = (await pet.boundingBox())!
  await page.mouse.move(x + 24, y + 24)
  await page.mouse.down()
  await page.mouse.move(90, 300, { steps: 4 })
  await page.mouse.up()
  // It was let go at x = 90 but has to come to rest with its left side below 20, so it moves on to
  // the edge by itself.
  await expect.poll(async () => (await pet.boundingBox())?.x).toBeLessThan(20)
  await page.reload()
  await expect.poll(async () => (await pet.boundingBox())?.x).toBeLessThan(20)
})
