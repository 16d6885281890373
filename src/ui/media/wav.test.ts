/*
 * Checks the sizes, type and sample values that encodeWav writes.
 */
import { expect, test } from 'vitest'
import { encodeWav } from './wav'

test('samples are written as a sound file', async () => {
  expect(encodeWav([])).toMatchObject({ size: 44, type: 'audio/wav' })
  const view = new DataView(await encodeWav([-1, 1, 0.5, 7]).arrayBuffer())
  const samples = [44, 46, 48, 50].map((at) => view.getInt16(at, true))
  // 0.5 gives 16383.5, cut to 16383; 7 is held to 1.
  expect(samples).toEqual([-32768, 32767, 16383, 32767])
  expect([view.getUint32(4, true), view.getUint32(40, true)]).toEqual([44, 8])
})
