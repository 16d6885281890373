/*
 * Makes a finished call on the server, puts a recording for it into the browser's cache, and plays
 * it from the line in the chat. The call id ties these together: it is in the signals and also in
 * the cache address under which the player has to find the sound.
 */
import { expect, test } from '@playwright/test'
import { wavFile } from '../local-backend/art/wav'
import { newUser } from './fixtures'

test('the line of an ended call leads to its recording', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  const post = async (path: string, data: object) => (await page.request.post(path, { headers, data })).json()
  const { voiceCallId } = await post('/local/calls/ring', { userId })
  // The call must be connected before it ends. Both signals follow at once, so the chat line reads
  // 00:00 although the recording is longer.
  for (const step of ['connected', 'end']) {
    const clientEventId = crypto.randomUUID()
    const kind = `rerazozivuriv.voice_call_${step}`
    await post('/v1/gateway/signal', {
      id: clientEventId,
      envelope: { userId, clientEventId, kind, payload: { voiceCallId } },
    })
  }
  await page.goto('/app/?shell=android')
  // Eight seconds of a quiet tone, which the player announces as -0:08.
  const tone = wavFile(8, 8000, (time) => Math.sin(time * 2000) / 9)
  // Runs after the page has loaded, since the cache belongs to the app's origin. The bytes travel
  // as plain numbers and are made into a byte array again inside the page.
  await page.evaluate(
    async ([id, bytes]) => {
      const phone = await caches.open('local-phone-call-recordings')
      await phone.put(`/local-shell/${id}.wav`, new Response(Uint8Array.from(bytes)))
    },
    [String(voiceCallId), [...tone]] as const,
  )

  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await page.getByText('通话时长 00:00').click()
  const player = page.getByRole('main', { name: '通话录音' })
  await expect(player.getByText('-0:08')).toBeVisible()
  await player.getByRole('button', { name: '播放' }).click()
  await expect(player.getByText('0:01', { exact: true })).toBeVisible()
  const slider = player.getByRole('slider')
  const { width, height } = (await slider.boundingBox())!
  // At 99 percent of the slider about 0.08 seconds are left, so playback runs out and the button
  // offers to play again.
  await slider.click({ position: { x: width * 0.99, y: height / 2 } })
  await expect(player.getByText('-0:00')).toBeVisible()
  await expect(player.getByRole('button', { name: '播放' })).toBeVisible()
  await player.getByRole('button', { name: '挂断' }).click()
  await expect(page.getByText('通话时长 00:00')).toBeVisible()
})
