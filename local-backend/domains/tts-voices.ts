/*
 * Lists official and cloned voices, stores per-user settings for them, and takes a clone from
 * uploaded material through a draft to confirmation. The routes take the user from the session,
 * and drafts and material are handled by the helpers in the voices folder, while speed, ownership
 * and official-voice settings are checked here. What users own or choose lives in the state that
 * `voicesIn` returns, and the changes written here directly end in `backend.state.changed()`.
 * Preview speech is made anew on request from the words in the query.
 */
import { wavFile } from '../art/wav'
import { speakLine } from '../calls/voice'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { LANGUAGES, OFFICIAL_VOICES, previewTextsOf } from '../people/voices'
import {
  changeDraft,
  checkTitle,
  confirmDraft,
  createDraft,
  draftForClient,
  languageOf,
  MAX_PREVIEW_LETTERS,
  ownDraft,
  PREVIEW_LIMIT,
} from '../voices/drafts'
import { prepareMaterial, storeMaterial } from '../voices/material'
import { wavAnswer } from '../wav-answer'
import { officialVoicesFor, ownVoiceForClient, ownVoicesFor, voicesIn } from '../voices/records'
import { onPeopleGone } from './characters'
import { onMediaUseAsked, ownMediaKey, readMedia } from './media'

/**
 * In samples per second. The preview route uses it both to make the speech and to turn a time back
 * into a sample index, so the two must agree or the speech plays too fast or too slow.
 */
const SAMPLE_RATE = 16_000
const SPEEDS = [
  { value: 0.8, label: '慢' },
  { value: 1, label: '正常' },
  { value: 1.2, label: '稍快' },
  { value: 1.5, label: '快' },
]

/**
 * Put together once at load and shared by all requests. The first entry of `LANGUAGES` becomes the
 * default language, so the order of that list matters.
 */
const EDITOR_OPTIONS = {
  languageOptions: LANGUAGES.map(({ value, label }) => ({ value, label })),
  previewPresets: Object.fromEntries(LANGUAGES.map(({ value }) => [value, previewTextsOf(value)])),
  previewTextMaxLength: MAX_PREVIEW_LETTERS,
  previewGenerationLimit: PREVIEW_LIMIT,
  speedOptions: SPEEDS,
  defaults: { ttsLanguage: LANGUAGES[0].value, ttsSpeed: 1 },
}

/** The voices that characters speak with, and how users make more of them. */
export const ttsVoices: CreateDomain = (backend) => {
  // Leaving users take their cloned voices, drafts and settings with them.
  onPeopleGone(backend, (userId) => forgetVoicesOf(backend, userId))
  // A media key counts as in use as long as some draft, of whichever user, points to it.
  onMediaUseAsked(backend, (key) =>
    Object.values(voicesIn(backend).drafts).some(({ objectKey }) => objectKey === key),
  )
  const userOf = (context: RequestContext) => context.get('session').userId

  return {
    routes(app) {
      app.get('/v1/tts/voices', (context) => {
        const user = userOf(context)
        return context.json({ items: [...officialVoicesFor(backend, user), ...ownVoicesFor(backend, user)] })
      })
      app.get('/v1/tts/voices/official', (context) =>
        context.json({ items: officialVoicesFor(backend, userOf(context)) }),
      )
      app.get('/v1/tts/voices/my', (context) =>
        context.json({ items: ownVoicesFor(backend, userOf(context)) }),
      )
      app.get('/v1/tts/voices/editor-options', (context) => context.json({ config: EDITOR_OPTIONS }))
      app.patch('/v1/tts/voices/official/:id/my-speed', async (context) => {
        const [user, id] = [userOf(context), context.req.param('id')]
        // This comes before the list is built, so that the item sent back is looked up after the
        // new choice is stored. An unknown id has ended in a 404 by then.
        setOfficialVoice(backend, user, id, await readJson(context))
        const item = officialVoicesFor(backend, user).find(({ voiceId }) => voiceId === id)
        return context.json({ item })
      })
      app.patch('/v1/tts/voices/my/:id', async (context) => {
        const voice = voicesIn(backend).own[context.req.param('id')]
        // An unknown id gives `undefined`, which never equals the user's id, so a missing voice
        // and somebody else's voice get the same answer.
        if (voice?.ownerUserId !== userOf(context)) throw new ApiFailure(404, 'tts_voice_not_found')
        const body = await readJson(context)
        // A key that is absent from the body adds nothing, so its old value stays. The checks all
        // run before `Object.assign`: a good title sent with a speed of 9 changes neither.
        const changes = {
          ...('displayTitle' in body && { displayTitle: checkTitle(body.displayTitle) }),
          ...('ttsSpeed' in body && { ttsSpeed: speedOf(body.ttsSpeed) }),
          ...('ttsLanguage' in body && { ttsLanguage: languageOf(body.ttsLanguage) }),
        }
        Object.assign(voice, changes)
        backend.state.changed()
        return context.json({ item: ownVoiceForClient(voice) })
      })

      app.post('/v1/media/clone-material-upload', async (context) => {
        // A body that can't be read as a form becomes null and ends in the same 400 as a missing,
        // non-file or empty `file` field.
        const file = (await context.req.formData().catch(() => null))?.get('file')
        if (!(file instanceof File) || !file.size) throw new ApiFailure(400, 'file_required')
        const bytes = new Uint8Array(await file.arrayBuffer())
        return context.json(storeMaterial(backend, userOf(context), file, bytes))
      })
      app.post('/v1/media/clone-material-prepare', async (context) =>
        context.json(prepareMaterial(backend, userOf(context), await readJson(context))),
      )
      const drafts = '/v1/tts/voices/my/clone-material-drafts'
      app.post(`${drafts}/from-object`, async (context) =>
        context.json({ item: createDraft(backend, userOf(context), await readJson(context)) }),
      )
      app.get(`${drafts}/:id`, (context) =>
        context.json({ item: draftForClient(ownDraft(backend, userOf(context), context.req.param('id'))) }),
      )
      app.post(`${drafts}/:id/reclone-from-object`, async (context) => {
        const body = await readJson(context)
        return context.json({ item: changeDraft(backend, userOf(context), context.req.param('id'), body) })
      })
      app.post(`${drafts}/:id/confirm`, async (context) => {
        const body = await readJson(context)
        return context.json({ item: confirmDraft(backend, userOf(context), context.req.param('id'), body) })
      })

      /** Only what this user has uploaded: the address comes from outside. */
      app.get('/v1/tts/voices/preview-audio', (context) => {
        const url = text(context.req.query('url'))
        // Just the path counts, without its leading slashes: `/media/a.wav` on whatever host
        // becomes `media/a.wav`. Text that is no absolute address becomes an empty path.
        // `ownMediaKey` then gets the user together with the path.
        const path = URL.canParse(url) ? new URL(url).pathname.replace(/^\/+/, '') : ''
        return readMedia(backend, ownMediaKey(backend, userOf(context), path))
      })
      app.get('/media/voices/:voice/preview.wav', (context) => {
        // A speed that is missing, zero or not a number ends up as 1, and words beyond
        // `MAX_PREVIEW_LETTERS` are cut off rather than refused.
        const { text: words = '', speed = '1' } = context.req.query()
        const line = speakLine(context.req.param('voice'), words.slice(0, MAX_PREVIEW_LETTERS), SAMPLE_RATE, {
          speed: Number(speed) || 1,
        })
        // The writer asks for a level at a time in seconds. Rounding finds the sample despite
        // floating-point error: at 16,000 samples a second, 0.5 s is sample 8,000. Beyond the end
        // the level is 0. Dividing by 32,768 brings 16-bit samples into -1 to 1, so 16,384 becomes
        // 0.5.
        const wav = wavFile(
          line.length / SAMPLE_RATE,
          SAMPLE_RATE,
          (time) => (line[Math.round(time * SAMPLE_RATE)] ?? 0) / 32_768,
        )
        return wavAnswer(wav, context.req.header('range'))
      })
    },
    control(app) {
      /** Nothing comes of the next clone: `{userId, errorMessage}`. */
      app.post('/voices/next-clone', async (context) => {
        const { userId, errorMessage } = await readJson(context)
        const voices = voicesIn(backend)
        // One message is kept per user, and a later call replaces it. Spreading works even while
        // `nextError` is still undefined. An empty message becomes `clone_failed`.
        voices.nextError = { ...voices.nextError, [text(userId)]: text(errorMessage) || 'clone_failed' }
        backend.state.changed()
        return context.json({})
      })
    },
  }
}

function setOfficialVoice(backend: Backend, userId: string, id: string, body: Record<string, unknown>): void {
  const voice = OFFICIAL_VOICES.find(({ key }) => key === id)
  if (!voice) throw new ApiFailure(404, 'tts_voice_not_found')
  const language = text(body.ttsLanguage)
  // A language is accepted just for a `minimax` voice that lists it. Leaving it out passes this
  // check with any provider.
  if (language && !(voice.provider === 'minimax' && voice.languages.includes(language))) {
    throw new ApiFailure(400, 'tts_language_not_allowed')
  }
  const { settings } = voicesIn(backend)
  const chosen = (settings[userId] ??= {})
  // The speed is required, since a missing one fails in `speedOf`. Without a language in the body,
  // the one chosen earlier survives through the spread of the old entry.
  chosen[id] = { ...chosen[id], ttsSpeed: speedOf(body.ttsSpeed), ...(language && { ttsLanguage: language }) }
  backend.state.changed()
}

function speedOf(value: unknown): number {
  const speed = Number(value)
  // Written as a negated range so that NaN is refused too, as each comparison with NaN is false.
  // Both ends are allowed: '0.5' and 2 pass, while null turns into 0 and fails.
  if (!(speed >= 0.5 && speed <= 2)) throw new ApiFailure(400, 'tts_speed_invalid', '语速不可用')
  return speed
}

function forgetVoicesOf(backend: Backend, userId: string): void {
  const { own, drafts, settings } = voicesIn(backend)
  // `Object.entries` makes its own list first, so deleting from `own` inside the loop skips
  // nothing.
  for (const [id, voice] of Object.entries(own)) if (voice.ownerUserId === userId) delete own[id]
  for (const [id, draft] of Object.entries(drafts)) if (draft.ownerUserId === userId) delete drafts[id]
  delete settings[userId]
  backend.state.changed()
}
