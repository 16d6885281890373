/*
 * Runs the media operations on single messages and serves the drawn photos and generated speech.
 * The operations sit in a table whose keys become the ends of POST paths, and they share one
 * course: find the message for the asking account, apply the change, push the result to the
 * conversation and answer with its wire form. The module also tells the media domain whether a
 * stored file is still used by a message.
 */
import { LENS_EFFECTS, throughLens } from '../art/lenses'
import { svgAnswer } from '../art/svg-answer'
import { conversationFor, pushUpdate } from '../chat/delivery'
import { accountOf } from '../chat/message-routes'
import { drawPhoto } from '../chat/photo-files'
import { resendPhoto } from '../chat/photos'
import { chatIn, messagesIn, type Conversation, type StoredMessage } from '../chat/records'
import { attachRecording, humming, respeakMessage, speakMessage } from '../chat/voices'
import { toWire } from '../chat/wire'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { wavAnswer } from '../wav-answer'
import { mediaUrl, onMediaUseAsked } from './media'

type Change = (found: {
  message: StoredMessage
  conversation: Conversation
  body: Record<string, unknown>
  userId: string
}) => StoredMessage

/** Pictures and voices of messages: made on request, and the files themselves. */
export const messageMedia: CreateDomain = (backend) => {
  const changes: Record<string, Change> = {
    tts: ({ message }) => speakMessage(backend, message),
    'tts/revoice': ({ message, body }) => respeakMessage(backend, message, body.confirmed === true),
    'image/resend': ({ message, conversation, body }) =>
      resendPhoto(backend, conversation, message, {
        confirmed: body.confirmed === true,
        confirmCode: text(body.confirmCode),
      }),
    'voice-attachment': ({ message, body, userId }) => attachRecording(backend, userId, message, body),
  }
  // Looks through the messages of every conversation, not just one user's, because a file counts
  // as used while a single message still refers to it.
  onMediaUseAsked(backend, (key) =>
    Object.values(chatIn(backend).messages).some((messages) => messages.some((each) => usesMedia(each, key))),
  )
  return {
    routes(app) {
      for (const [operation, change] of Object.entries(changes)) {
        app.post(`/v1/rerazozivuriv/messages/:id/${operation}`, async (context) => {
          const body = await readJson(context)
          const found = messageFor(backend, context, accountOf(backend, context, body))
          // The change runs before the push, so one that throws leaves the conversation without an
          // update.
          const message = change({ ...found, body, userId: context.get('session').userId })
          pushUpdate(backend, found.conversation, message)
          return context.json({ item: toWire(backend, message) })
        })
      }

      app.get('/media/images/generate/:file', (context) => {
        const photo = drawPhoto(backend, context.req.param('file'))
        if (!photo) throw new ApiFailure(404, 'not_found')
        // Only a name from the known list is applied; a missing or unknown lens gives the plain
        // photo.
        const effect = LENS_EFFECTS.find((each) => each === context.req.query('lens'))
        return svgAnswer(effect ? throughLens(photo, effect) : photo)
      })
      app.get('/media/speech/:voice/:file', (context) => {
        // The file name carries the length in seconds, with one or two digits: "7.wav" asks for 7
        // seconds, while "100.wav" is not found.
        const seconds = /^(\d{1,2})\.wav$/.exec(context.req.param('file'))?.[1]
        if (!seconds) throw new ApiFailure(404, 'not_found')
        return wavAnswer(humming(context.req.param('voice'), Number(seconds)), context.req.header('range'))
      })
    },
  }
}

function usesMedia({ metadata }: StoredMessage, key: string): boolean {
  const { voiceObjectKey, imageUrl } = metadata ?? {}
  // Only the end of the address is compared, so one stored with a host in front still matches. The
  // type is checked first because the metadata may lack an image address.
  return voiceObjectKey === key || (typeof imageUrl === 'string' && imageUrl.endsWith(mediaUrl(key)))
}

/** The message that the path names, if the account takes part in its conversation and still has it. */
function messageFor(backend: Backend, context: RequestContext, account: string) {
  const id = context.req.param('id')
  for (const { conversationLocalId, memberAccounts } of Object.values(chatIn(backend).conversations)) {
    // Conversations without the account are skipped before their messages are searched, so a
    // message of strangers gives the same 404 as an id that does not exist.
    if (!memberAccounts.includes(account)) continue
    const message = messagesIn(backend, conversationLocalId).find((each) => each.id === id)
    if (message) return { message, conversation: conversationFor(backend, account, conversationLocalId) }
  }
  throw new ApiFailure(404, 'message_not_found')
}
