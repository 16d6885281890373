/*
 * Plays the reward pages in a browser while page.request talks to the server beside them: it
 * registers a friend, arms faults, approves a link and reads balances. The helpers that act for an
 * account take its headers, so one page can serve two accounts. A fault has to be armed before the
 * tap that meets it, and coins are read from the server rather than from the screen.
 */
import { expect, test, type Page } from '@playwright/test'
import { createPersona, expectNotice, newUser, openApp } from './fixtures'

/**
 * The exact name keeps out buttons with longer labels, and last() picks the final match in
 * document order when several fit.
 */
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click()

async function openReward(page: Page, name: string): Promise<void> {
  await openApp(page, '设置')
  await page.getByRole('button', { name }).click()
}

/** Somebody else on their own phone. */
async function newFriend(page: Page) {
  // The username is f plus 12 characters of a UUID, such as f1b2c3d4e-5f6, so repeated runs do not
  // collide on an account.
  const account = {
    username: `f${crypto.randomUUID().slice(0, 12)}`,
    password: 'warm paper 1',
    deviceId: crypto.randomUUID(),
  }
  const answer = await page.request.post('/v1/auth/register', { data: account })
  const headers = { authorization: `Bearer ${(await answer.json()).accessToken}` }
  await createPersona(page, headers)
  const { inviteCode } = await (await page.request.get('/v1/invite-rewards/me', { headers })).json()
  return { headers, inviteCode: inviteCode as string }
}

async function coinsOf(page: Page, headers: { authorization: string }): Promise<number> {
  const { asset } = await (await page.request.get('/v1/battery-store/assets', { headers })).json()
  return asset.availableCoinBalance
}

test('two friends invite each other, and a lost answer pays nobody twice', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  const friend = await newFriend(page)
  await openReward(page, '邀请奖励')
  const ownCode = (await page.locator('.cw-allow-text-select').textContent())!.trim()
  await page.getByRole('tab', { name: '填写邀请' }).click()
  // Lower case and a trailing space stand for a code typed by hand; the redemption has to succeed
  // in spite of both.
  await page.getByLabel('填写好友邀请码').fill(`${friend.inviteCode.toLowerCase()} `)
  const path = '/v1/invite-rewards/redeem'
  await page.request.post('/local/fault', { data: { userId, path: `${path}-warning`, mode: 'lose' } })
  await tap(page, '提交')
  await expectNotice(page, '暂时无法提交，请稍后再试')
  // The first one meets the warning, whose path begins alike.
  await page.request.post('/local/fault', { data: { userId, path, mode: 'slow', ms: 1 } })
  // Order matters: the slow fault is used up by the warning request, which leaves this one for the
  // redeem call itself. Armed the other way round, the warning would be lost again.
  await page.request.post('/local/fault', { data: { userId, path, mode: 'lose' } })
  await tap(page, '提交')
  await expectNotice(page, '填写成功，已获得 50 个小电池')
  await expect(page.getByText('已获得 50 个小电池 · 小满')).toBeVisible()

  await page.request.post(path, { headers: friend.headers, data: { inviteCode: ownCode } })
  // Both start with 326, as the sum in the next test shows. Redeeming brings 50 and being redeemed
  // another 50, so 426; a retry that paid again would make it 476.
  expect([await coinsOf(page, headers), await coinsOf(page, friend.headers)]).toEqual([426, 426])
  await openReward(page, '邀请奖励')
  await expect(page.getByText('+50')).toBeVisible()
})

test('a link is reviewed and paid, and a task code is taken once', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  await openReward(page, '发帖奖励')
  // The link sits inside a sentence and ends at a full-width comma, so it has to be picked out of
  // the text. The user id makes it different for each run.
  await page.getByLabel('帖子链接').fill('看看这篇 https://a.example/' + userId + '，超好看')
  await tap(page, '提交')
  await expectNotice(page, '已提交，审核通过后发放小电池')
  await page.request.post('/local/post-links/review', { data: { userId, status: 'APPROVED' } })
  await page.getByRole('button', { name: '发帖记录' }).click()
  await expect(page.getByText('+30 小电池')).toBeVisible()

  await openReward(page, '任务奖励')
  await tap(page, '填写任务码')
  await page.getByLabel('填写任务码').fill('hello 2026')
  await page.request.post('/local/fault', {
    data: { userId, path: '/v1/official-code-rewards/redeem', mode: 'lose' },
  })
  await tap(page, '提交')
  await expectNotice(page, '领取成功，奖励已到账')
  await expect(page.getByRole('button', { name: '填写任务码' })).toBeHidden()
  // 30 for the approved link and 20 for the task code make 376. The code's answer was lost once,
  // and a second payment would show here as 396.
  expect(await coinsOf(page, headers)).toBe(326 + 30 + 20)
})
