/*
 * Changes the look of the phone in three places, theme, wallpaper and letter size, going back to
 * the same menu after each. Theme and letters are checked by the CSS variables on the root
 * element, which the app's styles can draw on, and the wallpaper by its pressed button.
 */
import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('the phone takes on another theme, a wallpaper and larger letters', async ({ page }) => {
  await newUser(page)
  await openApp(page, '美化')

  await page.getByRole('button', { name: '主题和图标' }).click()
  await page.getByRole('button', { name: '新建主题' }).click()
  await page.getByLabel('主题名称').fill('我的蓝色')
  await page.getByRole('textbox', { name: '主色', exact: true }).last().fill('#3366FF')
  // There is no save button to press: going back must leave the new theme in the list.
  await page.goBack()
  await page.getByRole('button', { name: '我的蓝色' }).click()
  const primary = () =>
    page.evaluate(() => getComputedStyle(document.documentElement).getPropertyValue('--cw-color-primary'))
  // Polled, because the variable may change a little after the tap, and compared without regard to
  // upper or lower case.
  await expect.poll(primary).toMatch(/#3366ff/i)
  await page.goBack()

  await page.getByRole('button', { name: '桌面壁纸' }).click()
  await page.getByRole('button', { name: '海盐' }).click()
  await expect(page.getByRole('button', { name: '海盐' })).toHaveAttribute('aria-pressed', 'true')
  await page.goBack()

  await page.getByRole('button', { name: '字体与字号' }).click()
  // Step 6 of the slider has to come out as 21px for body text.
  await page.getByRole('slider', { name: '字号' }).fill('6')
  await expect
    .poll(() =>
      page.evaluate(() => getComputedStyle(document.documentElement).getPropertyValue('--cw-font-size-body')),
    )
    .toBe('21px')
})
