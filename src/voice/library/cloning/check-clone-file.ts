export const MAX_AUDIO_BYTES = 20 * 1024 * 1024
export const MAX_VIDEO_BYTES = 130 * 1024 * 1024

export const isVideoFile = ({ name, type }: File): boolean =>
  /^video\//i.test(type) || /\.(mp4|mov)$/i.test(name)

const isAudioFile = ({ name, type }: File) => /^audio\//i.test(type) || /\.(mp3|m4a|wav)$/i.test(name)

/** Why no voice can be made from the file; empty when one can. */
export function validateCloneMaterialFile(file: File): string {
  if (isVideoFile(file)) return file.size > MAX_VIDEO_BYTES ? '视频过大，请压缩到 130MB 以下' : ''
  if (isAudioFile(file)) return file.size > MAX_AUDIO_BYTES ? '音频过大，请压缩到 20MB 以下' : ''
  return '请上传 mp3 / m4a / wav 音频，或 mp4 / mov 视频'
}
