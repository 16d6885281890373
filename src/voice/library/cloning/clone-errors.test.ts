/*
 * Checks which samples are refused by type or size, and which words a failure is turned into.
 */
import { expect, test } from 'vitest'
import { validateCloneMaterialFile } from './check-clone-file'
import { cloneDraftErrorText, cloneMaterialErrorText } from './clone-errors'

/**
 * Overrides `size` instead of allocating the bytes. The one extra byte puts 20 just over a limit
 * of 20 MiB, which itself is still allowed.
 */
function fileOf(name: string, type = '', mebibytes = 1): File {
  return Object.defineProperty(new File([], name, { type }), 'size', { value: mebibytes * 2 ** 20 + 1 })
}

test.each([
  [fileOf('a.MOV', '', 100), ''],
  [fileOf('a.mp4', 'audio/mpeg', 130), '视频过大，请压缩到 130MB 以下'],
  [fileOf('a.mp3', '', 20), '音频过大，请压缩到 20MB 以下'],
  [fileOf('a.pdf', 'application/pdf'), '请上传 mp3 / m4a / wav 音频，或 mp4 / mov 视频'],
])('a sample is refused before it is sent: %#', (file, text) => {
  expect(validateCloneMaterialFile(file)).toBe(text)
})

test('a failure is told by the first thing that it names', () => {
  const tooLarge = new Error('clone_material_upload_http_413')
  // The same error is worded differently for the two files, because only the first counts as a
  // video.
  expect(cloneMaterialErrorText(tooLarge, fileOf('a.mp4'))).toBe('视频过大')
  expect(cloneMaterialErrorText(tooLarge, fileOf('a.mp3'))).toBe('素材过大')
  // No material code matches this text, so it is the fallback to the missing-material pattern that
  // answers.
  expect(cloneMaterialErrorText('The Specified key does not exist.')).toBe('素材已失效')
  expect(cloneDraftErrorText('code 2037: Voice Duration Too Short')).toBe('素材太短')
  expect(cloneDraftErrorText(undefined, '保存失败，请重试')).toBe('保存失败，请重试')
})
