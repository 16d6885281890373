/*
 * Mounts the reset page against a fake server and checks what it sends and what it shows. Each
 * submission gets a freshly mounted page, so nothing typed in one case reaches the next.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import ResetPasswordPage from './ResetPasswordPage.vue'
import { fakeAuthServer } from './test-server'

async function submit(first: string, second: string) {
  const page = mount(ResetPasswordPage, { props: { token: 'abc' } })
  const [password, confirmation] = page.findAll('input')
  await password!.setValue(first)
  await confirmation!.setValue(second)
  await page.find('form').trigger('submit')
  await flushPromises()
  return page
}

test('sets the new password with the token of the link', async () => {
  const calls = fakeAuthServer({ 'reset-password': () => ({}) })
  expect((await submit('1234567', '1234567')).text()).toContain('密码至少 8 位')
  expect((await submit('12345678', '12345679')).text()).toContain('两次输入的密码不一致')
  // A short password and a mismatch are both stopped on the page, before any request.
  expect(calls).toEqual([])
  // Eight spaces are long enough and must arrive untrimmed, or the user would have set another
  // password than the one typed.
  expect((await submit('        ', '        ')).text()).toContain('密码已重置')
  expect(calls[0]?.body).toEqual({ token: 'abc', newPassword: '        ' })
})

test('keeps the fields of a refused reset, and can do nothing without a token', async () => {
  fakeAuthServer({ 'reset-password': () => new Error('token_consumed') })
  const refused = await submit('12345678', '12345678')
  expect(refused.text()).toContain('重置链接已被使用')
  expect(refused.find('input').element.value).toBe('12345678')

  // Without the token prop the page explains what is missing and locks its button.
  const page = mount(ResetPasswordPage)
  expect(page.text()).toContain('缺少重置令牌（请从邮件链接进入本页）')
  expect(page.find('[type=submit]').attributes()).toHaveProperty('disabled')
})
