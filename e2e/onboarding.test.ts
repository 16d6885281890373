/*
 * Takes a new user through the form that asks who they are, up to the phone itself. meetPhone
 * registers an account without a persona, which is what makes the form appear, and returns the
 * headers with which personas later asks the server what was really saved. The tests cover the
 * plain way through, an upload that fails, and a form that fails to load and then holds a word
 * that may not be saved.
 */
import { expect, test, type Page } from '@playwright/test'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const portrait = {
  name: 'me.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8/5+hHgAHggJ/PchI7wAAAABJRU5ErkJggg==',
    'base64',
  ),
}

/** Signs a new user in and leaves them where they first see the phone. */
async function meetPhone(page: Page): Promise<{ authorization: string }> {
  const account = {
    username: `u${Math.random().toString(36).slice(2)}`,
    password: 'warm paper 1',
    deviceId: 'd',
  }
  const { accessToken, user } = await (await page.request.post('/v1/auth/register', { data: account })).json()
  const session = JSON.stringify({ accessToken, userId: user.id })
  // An init script runs before the page's own scripts, so the app finds the session on its very
  // first load and no reload is needed. It runs again on every later load.
  await page.addInitScript((stored) => localStorage.setItem('corvane_auth_v1', stored), session)
  await page.goto('/app/')
  await expect(page.getByRole('heading', { name: '创建你的身份' })).toBeVisible()
  return { authorization: `Bearer ${accessToken}` }
}

async function pickPortrait(page: Page): Promise<void> {
  // The wait begins before the click and is awaited only after it. Begun later, it could miss the
  // event; awaited earlier, it would block the click.
  const chooser = page.waitForEvent('filechooser')
  await page.getByLabel('上传头像').click()
  await (await chooser).setFiles(portrait)
}

/**
 * The character list can hold others than the user's own, so only entries of type persona are
 * counted.
 */
async function personas(page: Page, headers: { authorization: string }) {
  const { items } = await (await page.request.get('/v1/characters', { headers })).json()
  return items.filter((each: { characterType: string }) => each.characterType === 'persona')
}

test('a new user says who they are, skips the rest and has the phone', async ({ page }) => {
  const headers = await meetPhone(page)
  const nickname = page.getByLabel('昵称', { exact: true })
  await button(page, '随机昵称').click()
  await expect(nickname).not.toBeEmpty()
  const first = await nickname.inputValue()
  await button(page, '随机昵称').click()
  await expect(nickname).not.toHaveValue(first)
  // A nickname alone is not enough: the portrait is still missing.
  await expect(button(page, '下一步')).toBeDisabled()
  await pickPortrait(page)
  await expect(button(page, '下一步')).toBeEnabled()
  // A lone space does not count as a nickname, even with the portrait in place.
  await nickname.fill(' ')
  await expect(button(page, '下一步')).toBeDisabled()
  await nickname.fill('小满')
  await page.keyboard.press('Enter')

  // The wheel acts on whatever lies under the pointer, so the list has to be hovered first.
  // Turning it by 96 pixels must end on 22, the age that is checked again in the saved profile.
  await page.getByRole('listbox', { name: '年龄' }).hover()
  await page.mouse.wheel(0, 96)
  await expect(page.getByRole('option', { name: '22', exact: true })).toHaveAttribute('aria-selected', 'true')
  for (const letter of ['I', 'N', 'F', 'P']) await button(page, letter).click()
  await expect(page.getByText('MBTI人格：INFP')).toBeVisible()
  await page.getByLabel('补充设定').fill('爱看海')
  // 爱看海 has three characters, hence 3 of 5000.
  await expect(page.getByText('3/5000')).toBeVisible()
  await button(page, '跳过').click()
  await button(page, '确定跳过').click()

  await expect(page.locator('.stack-viewport__frame.is-active').first()).toBeVisible()
  const structuredProfile = { gender: '女', age: '22', mbti: 'INFP', role_summary: '爱看海' }
  // Matching against an array also fixes its length, so there must be exactly one persona. No
  // gender was picked in this test; 女 is what the form starts with.
  expect(await personas(page, headers)).toMatchObject([{ displayName: '小满', structuredProfile }])
})

test('a portrait that is lost on the way makes no second persona', async ({ page }) => {
  const headers = await meetPhone(page)
  await page.getByLabel('昵称', { exact: true }).fill('小满')
  await pickPortrait(page)
  await button(page, '下一步').click()
  // Only the first upload is cut off. By then the persona has been created, as the alert says, and
  // only its portrait is missing.
  await page.route('**/v1/media/upload', (route) => route.abort(), { times: 1 })
  await button(page, '进入').click()
  await expect(page.getByRole('alert')).toContainText('角色已创建，但头像未保存')
  // The second press has to go on with the persona that exists: it gets the portrait, and the list
  // still holds a single entry.
  await button(page, '进入').click()
  await expect(page.locator('.stack-viewport__frame.is-active').first()).toBeVisible()
  expect(await personas(page, headers)).toMatchObject([{ avatarUrl: expect.stringContaining('/media/') }])
})

test('the form comes once the server is there, and takes out what may not be saved', async ({ page }) => {
  // Set before the page opens, so that the first request for the form's template fails and the
  // retry button is needed.
  await page.route('**/character-editor-templates/**', (route) => route.abort(), { times: 1 })
  await meetPhone(page)
  await page.getByLabel('重试').click()
  await button(page, '男').click()
  // The cleaning has to take out the first two characters and leave the rest, so 约炮小满 becomes 小满.
  await page.getByLabel('昵称', { exact: true }).fill('约炮小满')
  await pickPortrait(page)
  await button(page, '下一步').click()
  await button(page, '跳过').click()
  await button(page, '确定跳过').click()
  await button(page, '一键清理').click()
  await button(page, '返回').click()
  await expect(page.getByLabel('昵称', { exact: true })).toHaveValue('小满')
})
