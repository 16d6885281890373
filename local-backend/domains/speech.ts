import type { CreateDomain } from '../context'
import { ApiFailure } from '../http'
import { mediaTypeOf } from '../media-type'

const MAX_BYTES = 10 * 1024 * 1024
/** Less than this holds no word. */
const LEAST_BYTES = 600
const BYTES_PER_LETTER = 4000

const LINES = [
  '嗯',
  '你好呀',
  '我刚到家',
  '你现在忙不忙',
  '今天过得怎么样呀',
  '我刚到家，准备吃点东西',
  '刚才路过那家店，突然就想起你了',
  '今天有点累，不过听到你的声音应该就好了',
  '外面下雨了，你出门记得带伞，路上慢一点，到了跟我说一声',
]

/**
 * No machine of a developer understands speech. What it answers is a line that takes about as long to say as
 * the recording.
 */
export function guessWords(sound: Uint8Array): string {
  const { mime } = mediaTypeOf(sound.subarray(0, 16))
  if (!/^(audio|video)\//.test(mime)) throw new ApiFailure(415, 'speech_audio_unsupported')
  if (sound.length < LEAST_BYTES) return ''
  const letters = sound.length / BYTES_PER_LETTER
  return LINES.find(({ length }) => length >= letters) ?? LINES.at(-1) ?? ''
}

export const speech: CreateDomain = () => ({
  routes(app) {
    app.post('/v1/speech/file-transcribe', async (context) => {
      const file = (await context.req.formData().catch(() => null))?.get('file')
      if (!(file instanceof File) || !file.size) throw new ApiFailure(400, 'speech_audio_required')
      if (file.size > MAX_BYTES) throw new ApiFailure(413, 'speech_audio_too_large')
      return context.json({ transcript: guessWords(new Uint8Array(await file.arrayBuffer())) })
    })
  },
})
