/*
 * Chooses, clones and plays voices through the interface. The cloning tests upload a tone computed
 * in memory, and the memo test has a message planted by request before the app loads. Choices are
 * confirmed on the picker and then read again from the row or button that opened it, which shows
 * that they were taken over.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

/** A tone of twelve seconds: long enough for a voice. */
function sample(): Buffer {
  // The length follows from these two: 8000 samples a second for 12 seconds at 2 bytes each make
  // 192000 bytes, and 44 for the header give 192044.
  const [rate, seconds] = [8000, 12]
  const wav = Buffer.alloc(44 + rate * seconds * 2)
  wav.write('RIFF')
  // RIFF counts what follows this field, so the first 8 bytes are left out: 192036.
  wav.writeUInt32LE(wav.length - 8, 4)
  wav.write('WAVEfmt ', 8)
  wav.writeUInt32LE(16, 16)
  // Format 1 is plain PCM, and the 1 after it is the number of channels. The later fields must
  // agree with this: 2 bytes per frame, 16 bits per sample and 16000 bytes per second.
  wav.writeUInt16LE(1, 20)
  wav.writeUInt16LE(1, 22)
  wav.writeUInt32LE(rate, 24)
  wav.writeUInt32LE(rate * 2, 28)
  wav.writeUInt16LE(2, 32)
  wav.writeUInt16LE(16, 34)
  wav.write('data', 36)
  wav.writeUInt32LE(wav.length - 44, 40)
  // at counts bytes and moves by 2, so one wave takes about 56.5 bytes or 28 samples, roughly 283
  // Hz. The peak of 9000 stays well inside the 16-bit range, outside which writeInt16LE throws.
  for (let at = 44; at < wav.length; at += 2) wav.writeInt16LE(Math.round(9000 * Math.sin(at / 9)), at)
  return wav
}

async function openVoices(page: Page) {
  await page.goto('/app/')
  await page.getByRole('button', { name: /周屿/ }).first().click()
  await page.getByRole('button', { name: '聊天信息' }).click()
  await page.getByRole('button', { name: /^选择声音/ }).click()
}

test('a character speaks with another voice of the library, then with one of the user’s own', async ({
  page,
}) => {
  await newUser(page)
  await openVoices(page)
  await page.getByRole('button', { name: /^北辰/ }).click()
  await expect(page.getByRole('img', { name: '正在试听' })).toBeVisible()
  await page.getByRole('button', { name: '完成' }).click()
  // The locator is not tied to one element, so it can be used again after the picker has closed
  // and the label has changed.
  const row = page.getByRole('button', { name: /^选择声音/ })
  await expect(row).toContainText('北辰')

  await row.click()
  await page.getByRole('tab', { name: '我的声音库' }).click()
  await page.getByRole('button', { name: '复刻声音' }).click()
  // Registered before the click that opens the chooser, as the event could otherwise pass
  // unnoticed.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '上传音频文件' }).click()
  await (await chooser).setFiles({ name: '录音.wav', mimeType: 'audio/wav', buffer: sample() })
  await page.getByRole('button', { name: '复刻并试听' }).click()
  await page.getByRole('button', { name: '修改声音名称' }).click()
  await page.getByRole('textbox', { name: '修改声音名称' }).fill('外婆')
  // Without exact this name would also match the button for saving the voice, which contains it.
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await page.getByRole('button', { name: '保存声音' }).click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(page.getByRole('button', { name: '外婆' })).toHaveAttribute('aria-pressed', 'true')
  await page.getByRole('button', { name: '完成' }).click()
  await expect(row).toContainText('外婆')
})

test('a voice is chosen on a character’s page, and one in the making outlives a reload', async ({ page }) => {
  await newUser(page)
  // voice is the name the button shows at the moment, so opening the picker also checks the
  // present choice. It starts with a page load, which discards the app's state in memory.
  const openPicker = async (voice: string) => {
    await page.goto('/app/')
    await page.getByRole('button', { name: '通讯录' }).last().click()
    await page.getByRole('listitem').getByRole('button', { name: '周屿' }).last().click()
    await page.getByRole('button', { name: `声音：${voice}` }).click()
  }
  const openCloning = async () => {
    await page.getByRole('tab', { name: '我的声音库' }).click()
    await page.getByRole('button', { name: '复刻声音' }).click()
  }
  await openPicker('屿风')
  await page.getByRole('button', { name: /^不选择/ }).click()
  await page.getByRole('button', { name: '完成' }).click()
  // After the choice is cleared the label shows two dashes; clicking by that name confirms it and
  // reopens the picker.
  await page.getByRole('button', { name: '声音：--' }).click()

  await openCloning()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '上传音频文件' }).click()
  await (await chooser).setFiles({ name: '录音.wav', mimeType: 'audio/wav', buffer: sample() })
  await page.getByRole('button', { name: '复刻并试听' }).click()
  await expect(page.getByText('试听 Ta 的音色')).toBeVisible()
  // The new voice has been made but not saved, so the character still shows dashes after the
  // reload.
  await openPicker('--')
  await openCloning()
  // No file is uploaded this time: saving works only if the voice from before the reload is still
  // there.
  await page.getByRole('button', { name: '保存声音' }).click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  // The voice was not renamed and so carries the default name. exact keeps out the character's
  // button, whose label contains the same words.
  const made = page.getByRole('button', { name: '我的声音', exact: true })
  await expect(made).toHaveAttribute('aria-pressed', 'true')
  await page.getByRole('button', { name: '完成' }).click()
  await expect(page.getByRole('button', { name: '声音：我的声音' })).toBeVisible()
})

test('a voice memo plays, counts as heard, and can be kept as a video', async ({ page }) => {
  const { userId } = await newUser(page)
  const data = { userId, messageKind: 'voice_memo', body: '路过书店，想起你了。下次一起去？' }
  await page.request.post('/local/chat/say', { data })
  await page.goto('/app/?shell=android')
  await page.getByRole('button', { name: /^林夏 Lv/ }).click()
  await page.locator('.chat-msg-row').getByText('[未读]').click()
  await expect(page.getByRole('button', { name: '暂停' })).toBeVisible()
  // End moves the slider to its maximum, so the memo finishes without being played in real time;
  // the remaining time then reads -0:00.
  await page.getByRole('slider', { name: '播放进度' }).press('End')
  await expect(page.getByText('下次一起去？')).toBeVisible()
  await expect(page.getByText('-0:00')).toBeVisible()

  await page.getByRole('button', { name: '分享' }).click()
  // The download is awaited from before the click, for the same reason as a file chooser.
  const video = page.waitForEvent('download')
  await page.getByRole('button', { name: '保存到相册' }).click()
  expect((await video).suggestedFilename()).toMatch(/\.webm$/)
  await page.getByRole('button', { name: '返回' }).last().click()
  await expect(page.getByText('语音留言').last()).toBeVisible()
  // The unread mark was there to be clicked earlier, so its absence now means that playing the
  // memo counted as hearing it.
  await expect(page.getByText('[未读]')).toHaveCount(0)
})
