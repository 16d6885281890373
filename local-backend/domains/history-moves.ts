/*
 * Moves chats from an uploaded archive into a direct conversation. The control page turns the
 * archive into a Move in the backend state and shows its code; claiming the code ties the move to
 * a user and creates one character befriended with the active persona. Each chat is then started
 * by its own request and written in batches on a timer. Its status and written count live in the
 * state, so polling reads them and unfinished chats are scheduled again when the domain is
 * created.
 */
import { randomInt, randomUUID } from 'node:crypto'
import { html } from 'hono/html'
import { dataChanged } from '../chat/data-changed'
import { openDirectConversation, pushSnapshot, storeMessage } from '../chat/delivery'
import { inboxOf, messagesIn } from '../chat/records'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text } from '../http'
import { readArchivedChats, type ArchivedChat } from '../moves/archived-chats'
import {
  activePersonaOf,
  addCharacter,
  findCharacter,
  onPeopleGone,
  type CharacterRecord,
} from './characters'
import { befriend } from './friends'

interface MovedChat extends ArchivedChat {
  id: string
  /**
   * Starting takes 'waiting' or 'failed' to 'queued'; the first batch leads to 'running' or
   * straight to 'done', and a batch that throws leads to 'failed'.
   */
  status: 'waiting' | 'queued' | 'running' | 'done' | 'failed'
  /**
   * How many messages are stored so far, and so the index at which the next batch begins.
   */
  written: number
}

interface Move {
  id: string
  /**
   * Used once to claim the move; later requests go by id together with the owner.
   */
  code: string
  uploadedAt: number
  /** Whoever has entered the code, and the two who talk from then on. */
  ownerUserId: string
  /**
   * Empty, like ownerUserId and characterId, until the code is claimed; claim fills all three at
   * once.
   */
  personaId: string
  characterId: string
  chats: MovedChat[]
}

/**
 * One day in milliseconds, the time within which a code can be claimed.
 */
const CODE_MS = 24 * 60 * 60_000
const BATCH_MS = 500
const BATCHES = 8
const FIRST_NAME = 'DeepSeek'
/** What no character can be without; the rest is written on its page. */
const FIRST_PROFILE = { gender: '其他', relationship: '朋友', common_language: '普通话' }
const NAME_MAX_LENGTH = 80

/**
 * Hands out the array held in the state. Entries must be added or removed in place, which is why
 * the callers splice instead of assigning a filtered copy.
 */
const movesIn = (backend: Backend) =>
  backend.state.slice('historyMoves', () => ({ moves: [] as Move[] })).moves

/** Characters and their chats from another service: an archive is uploaded, a code leads the app to it. */
export const historyMoves: CreateDomain = (backend) => {
  onPeopleGone(backend, (userId) => {
    const all = movesIn(backend)
    all.splice(0, all.length, ...all.filter(({ ownerUserId }) => ownerUserId !== userId))
  })

  // Unclaimed moves are kept twice as long as their code is valid, so that a late claim can be
  // told it expired. A code 30 hours old gets 410; once it is past 48 hours, the next upload drops
  // it and it gets 404. Claimed moves stay whatever their age.
  const isOpen = ({ ownerUserId, uploadedAt }: Move) => ownerUserId || Date.now() - uploadedAt < 2 * CODE_MS

  function upload(archive: Buffer): string {
    const all = movesIn(backend)
    all.splice(0, all.length, ...all.filter(isOpen))
    // Kept as a string of twelve digits, so leading zeros count.
    const code = Array.from({ length: 12 }, () => randomInt(10)).join('')
    const chats = readArchivedChats(archive).map((chat): MovedChat => ({
      ...chat,
      id: randomUUID(),
      status: 'waiting',
      written: 0,
    }))
    // Empty strings mean unclaimed; isOpen and claim test ownerUserId for being truthy.
    const nobody = { ownerUserId: '', personaId: '', characterId: '' }
    all.push({ id: randomUUID(), code, uploadedAt: Date.now(), ...nobody, chats })
    backend.state.changed()
    return code
  }

  function claim(userId: string, code: string): Move {
    const move = movesIn(backend).find((each) => each.code === code)
    if (!move) throw new ApiFailure(404, 'pair_not_found')
    // Comes before the expiry check, so the owner can enter the code again at any time and gets
    // the same move without a second character being created.
    if (move.ownerUserId === userId) return move
    if (move.ownerUserId) throw new ApiFailure(409, 'pair_already_used')
    if (Date.now() - move.uploadedAt > CODE_MS) throw new ApiFailure(410, 'pair_expired')
    if (!move.chats.length) throw new ApiFailure(400, 'no_sessions')
    // The last check before anything is created: a refused claim leaves neither a character nor a
    // friendship behind.
    const persona = activePersonaOf(backend, userId)
    if (!persona) throw new ApiFailure(400, 'active_mask_required')
    const character = addCharacter(backend, {
      characterType: 'npc',
      ownerUserId: userId,
      displayName: FIRST_NAME,
      structuredProfile: { ...FIRST_PROFILE },
    })
    befriend(backend, persona, character)
    Object.assign(move, { ownerUserId: userId, personaId: persona.id, characterId: character.id })
    dataChanged(backend, userId, 'friendships')
    return move
  }

  function ownMove(userId: string, id: string): Move {
    const move = movesIn(backend).find((each) => each.id === id && each.ownerUserId === userId)
    if (!move) throw new ApiFailure(404, 'pair_not_found')
    return move
  }

  // Either of the two may have been deleted since the claim, so they are looked up afresh on each
  // use and never kept in the move.
  function peopleOf({ personaId, characterId }: Move): {
    persona: CharacterRecord
    character: CharacterRecord
  } {
    const [persona, character] = [personaId, characterId].map((id) => findCharacter(backend, id))
    if (!persona || persona.deletedAt) throw new ApiFailure(404, 'mask_not_found')
    if (!character || character.deletedAt) throw new ApiFailure(404, 'character_not_found')
    return { persona, character }
  }

  function conversationOf(move: Move) {
    const { persona, character } = peopleOf(move)
    return openDirectConversation(backend, persona.virtualAccountId, character.virtualAccountId)
  }

  // Fails with 404 once the persona or the character is deleted, since the conversation and the
  // name both depend on peopleOf.
  function statusOf(move: Move) {
    return {
      pairId: move.id,
      conversationLocalId: conversationOf(move).conversationLocalId,
      characterName: peopleOf(move).character.displayName,
      sessions: move.chats.map(({ id, title, status, messages, written }) => ({
        id,
        title,
        status,
        messageCount: messages.length,
        writtenCount: written,
        totalCount: messages.length,
      })),
    }
  }

  /** Some messages at a time. Times never run backwards, whichever chat comes first. */
  function write(move: Move, chat: MovedChat): void {
    const { persona, character } = peopleOf(move)
    const conversation = conversationOf(move)
    // Splits a chat into at most eight batches. With 100 messages each takes ceil(100 / 8) = 13,
    // so seven batches write 91 and the eighth the remaining 9. Three messages go one at a time,
    // and an empty chat is done in its first run.
    const end = chat.written + Math.ceil(chat.messages.length / BATCHES)
    // Continues from the conversation's newest message. An empty string sorts before any date, so
    // in an empty conversation the first message keeps its own time.
    let last = messagesIn(backend, conversation.conversationLocalId).at(-1)?.createdAt ?? ''
    for (const { isOwn, text: body, at } of chat.messages.slice(chat.written, end)) {
      // Messages without a time count as said now. The replacement pads milliseconds to six
      // fraction digits, .123Z to .123000Z; strings of one such shape compare as text in order of
      // time.
      const said = new Date(at || Date.now()).toISOString().replace('Z', '000Z')
      // An older message takes over the latest time so far: after one at 10:00, one said at 09:00
      // is stored as 10:00.
      if (said > last) last = said
      const sender = isOwn ? persona : character
      const senderVirtualAccountId = sender.virtualAccountId
      storeMessage(backend, conversation, {
        senderVirtualAccountId,
        messageKind: 'text',
        body,
        createdAt: last,
      })
    }
    // Moved messages are old talk, so the persona's unread count is put back to zero after each
    // batch.
    inboxOf(backend, persona.virtualAccountId, conversation.conversationLocalId).unread = 0
    // The end may overshoot, 91 + 13 = 104 in the example of 100, and is capped at the real
    // length.
    chat.written = Math.min(end, chat.messages.length)
    chat.status = chat.written < chat.messages.length ? 'running' : 'done'
    // The snapshot and the change signal wait until the last batch is stored.
    if (chat.status === 'running') return later(move, chat)
    pushSnapshot(backend, persona.virtualAccountId, conversation)
    dataChanged(backend, move.ownerUserId, 'conversations')
  }
  function later(move: Move, chat: MovedChat): void {
    backend.later(BATCH_MS, () => {
      // This runs from a timer with no request to answer, so a failure is recorded in the status.
      // As written still points behind the last finished batch, a new start goes on from there.
      try {
        write(move, chat)
      } catch {
        chat.status = 'failed' // one of the two is gone
        backend.state.changed()
      }
    })
  }
  // Picks up chats whose timers were lost with the previous run; 'waiting' and 'failed' ones need
  // a new start request.
  for (const move of movesIn(backend)) {
    for (const chat of move.chats) if (['queued', 'running'].includes(chat.status)) later(move, chat)
  }

  return {
    routes(app) {
      const base = '/v1/deepseek-import'
      app.post(`${base}/claims`, async (context) => {
        const { code } = await readJson(context)
        return context.json(statusOf(claim(context.get('session').userId, text(code))))
      })
      app.get(`${base}/pairs/:id/status`, (context) =>
        context.json(statusOf(ownMove(context.get('session').userId, context.req.param('id')))),
      )
      app.post(`${base}/pairs/:id/sessions/:chat/start`, (context) => {
        const move = ownMove(context.get('session').userId, context.req.param('id'))
        const chat = move.chats.find(({ id }) => id === context.req.param('chat'))
        if (!chat) throw new ApiFailure(404, 'session_not_found')
        if (chat.status === 'done') throw new ApiFailure(409, 'session_already_imported')
        // A chat already queued or running is left alone and gets the same empty answer, so
        // pressing start twice doesn't set up a second chain of timers.
        if (chat.status === 'waiting' || chat.status === 'failed') {
          // Called just for its exceptions: with the persona or character gone, the request fails
          // before the chat is queued.
          peopleOf(move)
          chat.status = 'queued'
          backend.state.changed()
          later(move, chat)
        }
        return context.json({})
      })
      app.post(`${base}/pairs/:id/name`, async (context) => {
        const { character } = peopleOf(ownMove(context.get('session').userId, context.req.param('id')))
        const name = text((await readJson(context)).displayName).slice(0, NAME_MAX_LENGTH)
        if (!name) throw new ApiFailure(400, 'display_name_required')
        character.displayName = name
        // The name is shown with friends as well as with conversations, so both are signalled.
        dataChanged(backend, character.ownerUserId, 'friendships', 'conversations')
        return context.json({ characterName: name })
      })
    },
    control(app) {
      const page = (content: unknown) =>
        html`<!doctype html>
          <html lang="zh-Hans">
            <meta charset="utf-8" />
            <meta name="viewport" content="width=device-width" />
            <title>角色搬家</title>
            <body style="font: 18px/1.6 sans-serif; max-width: 30em; margin: 15vh auto; padding: 0 1em">
              <h1>角色搬家</h1>
              ${content}
            </body>
          </html>`
      /** Stands for the web site: takes the exported archive and shows the code for the app. */
      app.get('/deepseek-move', (context) =>
        context.html(
          page(
            html`<form method="post" enctype="multipart/form-data">
              <p>上传导出的压缩包，再把配对码输入手机。</p>
              <input type="file" name="archive" accept=".zip,.json" required />
              <button>上传</button>
            </form>`,
          ),
        ),
      )
      app.post('/deepseek-move', async (context) => {
        const { archive } = await context.req.parseBody()
        // A missing field or a plain text value is not a File and ends here with 400.
        if (!(archive instanceof File)) return context.html(page('没有收到压缩包'), 400)
        const code = upload(Buffer.from(await archive.arrayBuffer()))
        return context.html(
          page(
            html`<p>配对码</p>
              <strong id="code">${code}</strong>`,
          ),
        )
      })
    },
  }
}
