/*
 * Walks through one story from choosing a friend and a setting to putting it aside and resuming
 * it. Each choice or written line is followed by waiting for a passage of the reply, which keeps
 * the next step from running ahead of the story. The replies are fixed texts, so the choices must
 * be made in this order.
 */
import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('a story is begun with a friend, put aside, and goes on', async ({ page }) => {
  await newUser(page)
  await openApp(page, '故事')
  await page.getByRole('button', { name: '新建专属故事' }).click()
  await page.getByRole('button', { name: /林夏 在街角/ }).click()
  await page.getByRole('button', { name: '下一步' }).click()
  await page.getByRole('button', { name: '海边' }).click()
  await page.getByRole('button', { name: '以「海边」开始' }).click()
  await page.getByRole('button', { name: '第七号灯塔' }).click()

  await page.getByRole('button', { name: '在墙上敲三下' }).click()
  await expect(page.getByText('墙里也敲了三下')).toBeVisible()
  // Own words go the same way as an offered choice, and they double as the marker looked for when
  // the story is reopened.
  await page.getByPlaceholder('或者，自己写一句…').fill('我们都不留下')
  await page.keyboard.press('Enter')
  await expect(page.getByText('灯忽然转了起来')).toBeVisible()

  await page.getByRole('button', { name: '结束' }).click()
  await page.getByRole('button', { name: '暂时放下' }).click()
  await page.getByRole('button', { name: /第七号灯塔/ }).click()
  // The line is checked before resuming, so it has to come from the stored story and not from a
  // new turn.
  await expect(page.getByText('我们都不留下')).toBeVisible()
  await page.getByRole('button', { name: '继续书写' }).click()
  await page.getByRole('button', { name: '跟上去' }).click()
  await expect(page.getByText('沙子是暖的')).toBeVisible()
})
