import { expect, test, type Page } from '@playwright/test'
import { newUser, openApp } from './fixtures'

async function openStore(page: Page, shell = 'none'): Promise<void> {
  await newUser(page)
  await page.goto(`/app/?shell=${shell}`)
  await openApp(page, '设置')
  await page.getByRole('button', { name: '小电池商城' }).click()
}

test('batteries are bought in a browser and stand in the books', async ({ page }) => {
  await openStore(page)
  const balance = page.locator('.wallet .balance')
  await expect(balance).toContainText('326')
  await page.getByRole('button', { name: '¥6.00' }).dblclick()
  await page.getByRole('button', { name: '去微信支付' }).click()
  await page.getByRole('button', { name: '返回商户' }).click()
  await page.getByRole('button', { name: '已完成支付' }).click()
  await expect(page.locator('.status')).toHaveText('已支付')
  await page.waitForTimeout(3000) // the development cashier's own pace
  await page.getByRole('button', { name: '返回小电池商城' }).click()
  await expect(balance.last()).toContainText('386')
  await page.getByRole('button', { name: '账单' }).last().click()
  await expect(page.locator('.rows .amount').first()).toHaveText('+60 小电池')
  await page.getByRole('tab', { name: 'Velmora 订单' }).click()
  await expect(page.locator('.rows .amount')).toHaveText(['¥6.00'])
})

test('an Android phone pays with WeChat', async ({ page }) => {
  await openStore(page, 'android')
  await page.getByRole('button', { name: '¥6.00' }).click()
  await page.getByRole('button', { name: '微信支付' }).click()
  await page.getByRole('button', { name: '支付', exact: true }).click()
  await expect(page.getByText('充值成功')).toBeVisible()
  await expect(page.locator('.wallet .balance')).toContainText('386')
})

test('an iPhone pays at the App Store, as often as an offer allows', async ({ page }) => {
  await openStore(page, 'ios')
  await page.getByRole('tab', { name: '暖心周' }).click()
  await page.getByRole('button', { name: '¥1.00' }).click()
  await page.getByRole('button', { name: '购买', exact: true }).click()
  await expect(page.getByText('购买成功')).toBeVisible()
  await expect(page.getByRole('button', { name: '已达限购' })).toBeDisabled()
})

test('the development cashier shows an order and leads back to the app only', async ({ page }) => {
  const open = (returnUrl: string) => {
    const query = new URLSearchParams({ orderNo: 'MOCKWH51', amount: '990', returnUrl })
    return page.goto(`/app/mock-wechat-h5-pay.html?${query}`)
  }
  await open('javascript:document.title="run"')
  await expect(page.getByText('¥ 9.90')).toBeVisible()
  await expect(page.locator('canvas')).toBeVisible()
  await page.getByRole('button', { name: '返回商户' }).click()
  await expect(page).toHaveURL(/\/app\/$/)
  await open('/app/?x=1')
  await page.getByRole('button', { name: '返回商户' }).click()
  await expect(page).toHaveURL(/\/app\/\?x=1&batteryPayReturn=0&orderNo=MOCKWH51$/)
})
