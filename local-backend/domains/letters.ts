/*
 * Keeps the letters that personas and characters write to each other, and answers those that a
 * persona sends. Letters sent by the user, written in chats, written on occasions or written to
 * welcome a first persona all go through one function into one stored list. A sent letter carries
 * the time of its answer; a timer waits for it, and the answer is then stored in the same thread
 * and announced. Timers live only in memory, so they are set again from the stored letters at the
 * start. Routes read the list, mostly for one persona, while signals send, open, collect,
 * translate and retry.
 */
import { randomUUID } from 'node:crypto'
import { onLetterOpened } from '../chat/message-actions'
import type { CreateDomain, SignalHandler, SignalInput } from '../context'
import { announceSummary, onBadgesAsked } from '../engagement/summary'
import { notify } from '../engagement/notify'
import { ApiFailure, isRecord, readJson, text, type RequestContext } from '../http'
import {
  deleteSurface,
  FONTS,
  isSurfaceKind,
  saveSurface,
  surfacesOf,
  TIERS,
  TYPES,
  type SurfaceKind,
} from '../letters/catalog'
import { openInChat, writeLettersInChats } from '../letters/chat-letters'
import { createNarrator } from '../letters/narration'
import {
  isInInbox,
  isLocked,
  isOwn,
  lettersIn,
  letterToWire,
  peerToWire,
  type StoredLetter,
} from '../letters/records'
import { writeOnOccasions } from '../letters/occasions'
import { answerTo, firstLetterOf, type Writing } from '../letters/writing'
import { spendBatteries } from '../battery/assets'
import {
  activePersonaOf,
  charactersOf,
  findCharacter,
  onNewPersona,
  onPeopleGone,
  ownCharacter,
  type CharacterRecord,
} from './characters'
import { areFriends } from './friends'
import { onMediaUseAsked, ownMediaKey } from './media'

const APP = 'corvaneletter'
const ROOT = `/v1/${APP}`
/**
 * Letters on one page of the list, and the most that a thread returns.
 */
const PAGE = 50
/**
 * Counted from the sending, or from the delivery time of a capsule.
 */
const ANSWER_MS = 20_000
/** On a smaller photo a character sees too little at first. */
const CLEAR_PHOTO_PX = 160
/** Longer waits would overflow a timer; the letter is looked at again when it ends. */
const LONGEST_WAIT_MS = 20 * 24 * 60 * 60 * 1000
/**
 * The counts come in this order, with two directions for each mailbox: eight rows, even where a
 * mailbox is empty.
 */
const MAILBOXES = ['normal', 'time_capsule', 'festival', 'bond'] as const

/** Letters between personas and characters, and capsules that open in their time. */
export const letters: CreateDomain = (backend) => {
  const state = lettersIn(backend)
  const narrator = createNarrator(backend)
  // A letter of another account gives the same 404 as one that doesn't exist, so the answer
  // doesn't tell that it is there.
  const find = (userId: string, id: unknown): StoredLetter => {
    const found = state.letters.find((each) => each.id === id && each.userId === userId)
    if (!found) throw new ApiFailure(404, 'letter_missing')
    return found
  }
  const tierOf = ({ tierKey }: Pick<StoredLetter, 'tierKey'>) =>
    TIERS.find((tier) => tier.tierKey === tierKey)
  // A letter whose tier is no longer in the catalog still gets a title, the plain `信`.
  const toWire = (letter: StoredLetter, withBody = false) =>
    letterToWire(backend, letter, tierOf(letter)?.title ?? '信', withBody)

  // A character named by the client goes through `ownCharacter` with the user's id; without a name
  // the active persona acts. Reading the mailbox and sending both depend on this choice.
  const personaFor = (userId: string, acting: unknown): CharacterRecord => {
    const persona = text(acting)
      ? ownCharacter(backend, userId, text(acting))
      : activePersonaOf(backend, userId)
    if (!persona) throw new ApiFailure(409, 'persona_required')
    return persona
  }
  // A mailbox belongs to a persona, not to the account: another acting character in the header
  // shows other letters.
  const askerOf = (context: RequestContext) => {
    const { userId } = context.get('session')
    const persona = personaFor(userId, context.req.header('x-acting-character-id'))
    return { userId, persona, own: state.letters.filter(({ personaId }) => personaId === persona.id) }
  }

  // Call this once the letter is in the list and has its new values: it saves, renews the summary
  // with the badges, and tells the clients which persona's letters to load again.
  const changed = (letter: StoredLetter) => {
    backend.state.changed()
    announceSummary(backend, letter.userId)
    const payload = { maskCharacterId: letter.personaId }
    backend.hub.command(letter.userId, { appId: APP, commandType: `${APP}.changed`, payload })
  }
  // Later spreads win: `given` overrides `writing`, and both override the defaults. By default a
  // letter is the root of its own thread, so whoever passes an `id` must pass a `rootId` too. It
  // neither saves nor announces; that is left to the caller.
  const post = (
    writing: Writing,
    given: Partial<StoredLetter> & Pick<StoredLetter, 'userId' | 'personaId'>,
  ) => {
    const id = randomUUID()
    const letter: StoredLetter = {
      id,
      peerId: '',
      mailboxKey: 'normal',
      direction: 'npc_to_mask',
      createdAt: new Date().toISOString(),
      signature: '',
      tierKey: 'letter',
      photo: null,
      isTranslated: false,
      openedAt: null,
      collectedAt: null,
      deliverAt: null,
      ageSide: null,
      targetAge: null,
      rootId: id,
      answerAt: null,
      answerId: null,
      ...writing,
      ...given,
    }
    state.letters.push(letter)
    return letter
  }

  const tellOf = ({ id: letterPublicId, userId }: StoredLetter, writer: CharacterRecord) =>
    notify(backend, userId, {
      source: APP,
      category: 'letter',
      title: writer.displayName,
      body: '给你写了一封信',
      imageUrl: writer.avatarUrl || null,
      target: 'corvaneletter_reader',
      params: { letterPublicId },
    })

  // Runs whenever a timer ends, and a letter can have several of them after a retry. It therefore
  // trusts only the stored letter, and does nothing if the letter is gone, answered or expects no
  // answer.
  const answer = (letter: StoredLetter) => {
    if (!state.letters.includes(letter) || letter.answerId || letter.answerAt === null) return
    const left = letter.answerAt - Date.now()
    // The timer may have been cut to the longest wait, or a retry may have moved the time, so the
    // rest is waited for. The instant setting skips that rest.
    if (left > 0 && !backend.settings.instant) return wait(letter)
    const persona = findCharacter(backend, letter.personaId)
    const peer = findCharacter(backend, letter.peerId)
    if (!persona || !peer || peer.deletedAt) return
    // Counts letters in both directions and of all personas with this character, including the one
    // being answered, so it is at least 1.
    const before = state.letters.filter(({ peerId }) => peerId === peer.id).length
    // The letter stays without an answer until a retry clears this mark.
    if (letter.isPhotoUnclear) return
    const { userId, personaId, peerId, mailboxKey, rootId } = letter
    // The answer takes over the mailbox and the root, which keeps it in the thread of its letter.
    // Its direction is the default one, from the character to the persona.
    const written = post(answerTo(letter, persona, peer, before), {
      userId,
      personaId,
      peerId,
      mailboxKey,
      rootId,
      signature: peer.displayName,
    })
    // Timers that are still running stop at this id, so a letter is answered once.
    letter.answerId = written.id
    changed(letter)
    // For a capsule the notice opens the capsule itself, not the separate record of the answer.
    tellOf(mailboxKey === 'time_capsule' ? letter : written, peer)
  }
  // A capsule due in 50 days is waited for in steps of 20, 20 and 10 days, with `answer` setting
  // the next step each time. A time already past gives 0.
  const wait = (letter: StoredLetter) => {
    const left = Math.max(0, (letter.answerAt ?? 0) - Date.now())
    backend.later(Math.min(left, LONGEST_WAIT_MS), () => answer(letter))
  }
  // Answers that fell due while the server was down come at once. The loop must stay below
  // `answer` and `wait`, since it calls `wait` right away and constants can't be used before their
  // line.
  for (const letter of state.letters) if (letter.answerAt !== null && !letter.answerId) wait(letter)

  const isUnread = (letter: StoredLetter) => letter.openedAt === null && isInInbox(letter)
  // Only the active persona's letters count. Without a persona the id is undefined, matches no
  // letter and gives 0.
  onBadgesAsked(backend, (userId) => {
    const personaId = activePersonaOf(backend, userId)?.id
    const unread = state.letters.filter((letter) => letter.personaId === personaId && isUnread(letter))
    return { [`shell.app.${APP}`]: unread.length }
  })
  // Timers of the removed letters may still fire; `answer` then finds the letter missing from the
  // list and stops.
  onPeopleGone(backend, (userId) => {
    state.letters = state.letters.filter((each) => each.userId !== userId)
    backend.state.changed()
  })
  // A photo counts as in use as long as a stored letter shows it.
  onMediaUseAsked(backend, (key) => state.letters.some(({ photo }) => photo?.objectKey === key))
  // Only the first persona of an account is welcomed, and only if the account has a character with
  // this manner to write the letter.
  onNewPersona(backend, (persona, isFirst) => {
    const { ownerUserId: userId, id: personaId } = persona
    const friend = charactersOf(backend, userId).find(({ manner }) => manner === 'linxia')
    if (!isFirst || !friend) return
    const { id: peerId, displayName: signature } = friend
    changed(post(firstLetterOf(friend, persona), { userId, personaId, peerId, signature }))
  })

  // One letter that lies in two places is opened once.
  onLetterOpened(backend, ({ id }) => {
    const letter = state.letters.find(({ chat }) => chat?.messageId === id)
    if (!letter || letter.openedAt) return
    letter.openedAt = new Date().toISOString()
    changed(letter)
  })

  // The `chat` stored here is what the handler above uses to find the letter again by its message
  // id.
  writeLettersInChats(backend, (writing, chat, persona, writer) => {
    const { ownerUserId: userId, id: personaId } = persona
    const { id: peerId, displayName: signature } = writer
    changed(post(writing, { userId, personaId, peerId, signature, chat }))
  })

  // Unlike letters written in chats, these also send a notice from here.
  writeOnOccasions(backend, (writing, mailboxKey, persona, writer) => {
    const { ownerUserId: userId, id: personaId } = persona
    const { id: peerId, displayName: signature } = writer
    const letter = post(writing, { userId, personaId, peerId, signature, mailboxKey })
    changed(letter)
    tellOf(letter, writer)
  })

  // Conditions add up, and an absent one doesn't narrow the list. `selfAddressed` is compared as
  // the text `true` or `false`, while any non-empty `deliverDue` leaves out locked letters and any
  // non-empty `legacyAge` empties the list.
  const selected = (context: RequestContext, own: StoredLetter[]): StoredLetter[] => {
    const query = context.req.query()
    const isWanted = (letter: StoredLetter) =>
      (!query.mailboxKey || letter.mailboxKey === query.mailboxKey) &&
      (!query.excludeMailboxKey || letter.mailboxKey !== query.excludeMailboxKey) &&
      (!query.direction || letter.direction === query.direction) &&
      (!query.peerCharacterId || letter.peerId === query.peerCharacterId) &&
      (!query.selfAddressed || String(letter.peerId === letter.personaId) === query.selfAddressed) &&
      (!query.deliverDue || !isLocked(letter)) &&
      !query.legacyAge
    // A capsule is placed by its delivery: written in March for June, it stands above a letter of
    // May. The filter has made a new array, so sorting leaves the stored order alone.
    const timeOf = ({ deliverAt, createdAt }: StoredLetter) => Date.parse(deliverAt ?? createdAt)
    return own.filter(isWanted).sort((a, b) => timeOf(b) - timeOf(a))
  }

  const send = ({ userId, payload, envelope, clientEventId }: SignalInput) => {
    const persona = personaFor(userId, envelope.actingCharacterId)
    const peer = findCharacter(backend, text(payload.peerCharacterId))
    if (!peer || peer.ownerUserId !== userId || peer.deletedAt)
      throw new ApiFailure(400, 'letter_peer_invalid')
    // A persona may write to itself only with a capsule, and then needs no friendship.
    const isSelf = peer.id === persona.id
    const isCapsule = payload.typeKey === 'time_capsule'
    if (isSelf && !isCapsule) throw new ApiFailure(400, 'letter_peer_invalid')
    if (!isSelf && !areFriends(backend, persona.virtualAccountId, peer.virtualAccountId)) {
      throw new ApiFailure(403, 'wechat_not_friends', '你们还不是好友，无法寄信')
    }
    const tier = TIERS.find(({ tierKey }) => tierKey === payload.tierKey)
    const body = text(payload.paperBody)
    if (!tier) throw new ApiFailure(400, 'letter_tier_invalid')
    // Blank paper is refused, but the length is measured on the untrimmed text, so spaces at the
    // ends count.
    if (!body.trim() || body.length > tier.maxChars) throw new ApiFailure(400, 'letter_paper_invalid')
    const deliverAt = isCapsule ? text(payload.deliverAt) : ''
    // Written as a negation so that an unreadable date is refused too: it parses to NaN, and every
    // comparison with NaN is false.
    if (isCapsule && !(Date.parse(deliverAt) > Date.now()))
      throw new ApiFailure(400, 'letter_deliver_at_invalid')
    const look = lookOf(userId, payload)
    const photo = isRecord(payload.photo) ? payload.photo : null
    const objectKey = photo && ownMediaKey(backend, userId, photo.objectKey)
    const replied = payload.inReplyToLetterPublicId ? find(userId, payload.inReplyToLetterPublicId) : null
    // Stands after the checks of peer, tier, text, date, look and replied letter, so a letter
    // refused by them costs nothing.
    spendBatteries(backend, userId, tier.sendAmount, '寄信')
    const ageSide = payload.ageSide === 'past' || payload.ageSide === 'future' ? payload.ageSide : null
    // The letter takes the id of the client's event. A reply joins the root of the letter it
    // replies to; otherwise that same id is the root. Without a delivery date the parse gives NaN
    // and the answer is due 20 seconds from now; a capsule for noon is answered at 12:00:20. The
    // shorter side decides about a photo: 120 by 900 is unclear, 160 by 160 is clear.
    const letter = post(
      { body, translation: null, look },
      {
        id: clientEventId,
        userId,
        personaId: persona.id,
        peerId: peer.id,
        direction: 'mask_to_npc',
        mailboxKey: isCapsule ? 'time_capsule' : 'normal',
        signature: text(payload.signature),
        tierKey: tier.tierKey,
        photo: photo && {
          objectKey: objectKey ?? '',
          width: Number(photo.width),
          height: Number(photo.height),
        },
        deliverAt: deliverAt || null,
        ageSide,
        targetAge: ageSide ? Number(payload.targetAge) : null,
        rootId: replied?.rootId ?? clientEventId,
        answerAt: (Date.parse(deliverAt) || Date.now()) + ANSWER_MS,
        isPhotoUnclear:
          photo !== null && Math.min(Number(photo.width), Number(photo.height)) < CLEAR_PHOTO_PX,
      },
    )
    backend.state.changed()
    wait(letter)
    // `replyPending` is true only when the answer is held back by an unclear photo, not while an
    // ordinary answer is on its way.
    return { letterPublicId: letter.id, replyPending: letter.isPhotoUnclear }
  }

  /** The sheet and the envelope as they are now: a later edit doesn't change what was sent. */
  const lookOf = (userId: string, payload: Record<string, unknown>) => {
    const { paperKey, envelopeKey, fontKey, textColor, appearanceRevisions } = payload
    const revisions = isRecord(appearanceRevisions) ? appearanceRevisions : {}
    // The client may send the revision it has seen. If the surface has been edited since, the
    // letter is refused rather than sent with a look the user didn't choose; without a revision
    // this check is skipped.
    const chosen = (kind: SurfaceKind, key: unknown) => {
      const surface = surfacesOf(backend, userId, kind).find((each) => each.key === key)
      if (!surface) throw new ApiFailure(404, 'letter_appearance_missing')
      if (revisions[kind] !== undefined && revisions[kind] !== surface.revision) {
        throw new ApiFailure(409, 'letter_appearance_conflict')
      }
      return surface.appearance
    }
    const appearance = {
      version: 1,
      paper: chosen('paper', paperKey),
      envelope: chosen('envelope', envelopeKey),
      ...(text(textColor) && { ink: text(textColor) }),
    }
    return { paperKey, envelopeKey, ...(text(fontKey) && { fontKey }), appearance }
  }

  // Makes a signal handler out of work on one letter: it finds the letter among the user's own,
  // runs the work, saves, and adds what the work returns to the acknowledgement. If the work
  // throws, this save and the acknowledgement are skipped.
  const onLetter =
    (work: (letter: StoredLetter) => Record<string, unknown> | void): SignalHandler =>
    ({ userId, payload }) => {
      const letter = find(userId, payload.letterPublicId)
      const ack = work(letter) ?? {}
      backend.state.changed()
      return { letterPublicId: letter.id, ...ack }
    }

  return {
    routes(app) {
      app.get(`${ROOT}/letters`, (context) => {
        const all = selected(context, askerOf(context).own)
        // The cursor is a position in the filtered list: 120 letters give the cursors 50 and 100,
        // then null.
        const start = Number(context.req.query('cursor')) || 0
        const end = start + PAGE
        return context.json({
          letters: all.slice(start, end).map((letter) => toWire(letter)),
          nextCursor: end < all.length ? String(end) : null,
        })
      })
      app.get(`${ROOT}/letters/:id`, (context) => {
        const { userId } = context.get('session')
        const letter = find(userId, context.req.param('id'))
        narrator.noteOrigin(userId, context.req.url)
        return context.json({ ...toWire(letter, true), narrationUrl: narrator.narrationOf(letter) })
      })
      app.get(`${ROOT}/letters/:id/thread`, (context) => {
        // Any letter of the thread leads to its root. Of the capsule mailbox only letters that
        // pass `isOwn` are listed, and the slice keeps the latest 50 in the order they were
        // stored.
        const { rootId } = find(context.get('session').userId, context.req.param('id'))
        const thread = state.letters
          .filter((each) => each.rootId === rootId)
          .filter((each) => isOwn(each) || each.mailboxKey !== 'time_capsule')
        return context.json({
          letters: thread.slice(-PAGE).map((letter) => toWire(letter)),
          rootLetterPublicId: rootId,
        })
      })
      app.get(`${ROOT}/letter-counts`, (context) => {
        const { own } = askerOf(context)
        const counts = MAILBOXES.flatMap((mailboxKey) =>
          (['npc_to_mask', 'mask_to_npc'] as const).map((direction) => {
            const here = own.filter((each) => each.mailboxKey === mailboxKey && each.direction === direction)
            // The times are sorted as text, which puts the earliest first for times in the same
            // ISO form.
            const waiting = here.filter((each) => isLocked(each)).map(({ deliverAt }) => deliverAt ?? '')
            return {
              mailboxKey,
              direction,
              count: here.length,
              unreadCount: here.filter(isUnread).length,
              nextDeliverAt: waiting.sort()[0] ?? null,
              inboxCount: here.filter(isInInbox).length,
            }
          }),
        )
        return context.json({ counts })
      })
      app.get(`${ROOT}/types`, (context) => context.json({ types: TYPES }))
      app.get(`${ROOT}/tiers`, (context) => context.json({ tiers: TIERS }))
      app.get(`${ROOT}/fonts`, (context) => context.json({ fonts: FONTS }))
      app.get(`${ROOT}/peers`, (context) => {
        const { userId, persona } = askerOf(context)
        const friends = charactersOf(backend, userId)
          .filter(({ id }) => id !== persona.id)
          .filter((each) => areFriends(backend, persona.virtualAccountId, each.virtualAccountId))
        // The persona itself heads the list, as a capsule may be addressed to it.
        return context.json({ peers: [persona, ...friends].map((each) => peerToWire(each, persona.id)) })
      })
      // One loop makes both `/papers` and `/envelopes`, with the same name as the key of the
      // reply. The list comes whole, so there is no next cursor.
      for (const kind of ['paper', 'envelope'] as const) {
        app.get(`${ROOT}/${kind}s`, (context) => {
          const surfaces = surfacesOf(backend, context.get('session').userId, kind)
          return context.json({ [`${kind}s`]: surfaces, nextCursor: null })
        })
      }
      const kindOf = (context: RequestContext): SurfaceKind => {
        const kind = text(context.req.param('kind'))
        if (!isSurfaceKind(kind)) throw new ApiFailure(404, 'not_found')
        return kind
      }
      app.post(`${ROOT}/appearances/:kind`, async (context) =>
        context.json(
          saveSurface(backend, context.get('session').userId, kindOf(context), await readJson(context)),
        ),
      )
      app.patch(`${ROOT}/appearances/:kind/:key`, async (context) => {
        const { userId } = context.get('session')
        const key = context.req.param('key')
        // The key makes this a change to an existing surface; the POST route calls the same
        // function without one.
        return context.json(saveSurface(backend, userId, kindOf(context), await readJson(context), key))
      })
      app.delete(`${ROOT}/appearances/:kind/:key`, async (context) => {
        const { revision } = await readJson(context)
        const { userId } = context.get('session')
        deleteSurface(backend, userId, kindOf(context), context.req.param('key'), revision)
        return context.json({ ok: true })
      })
    },
    signals: {
      [`${APP}.send`]: send,
      [`${APP}.open`]: onLetter((letter) => {
        if (isLocked(letter)) throw new ApiFailure(409, 'letter_locked')
        const now = new Date().toISOString()
        // Only the first opening sets the time; opening again keeps it.
        letter.openedAt ??= now
        // The answer lies in the capsule that it answers.
        const capsule = state.letters.find(({ answerId }) => answerId === letter.id)
        // Otherwise the capsule would still count as unopened after its answer has been read.
        if (capsule && letter.mailboxKey === 'time_capsule') capsule.openedAt ??= now
        openInChat(backend, letter)
        announceSummary(backend, letter.userId)
      }),
      [`${APP}.narrate`]: onLetter(narrator.narrate),
      [`${APP}.collect`]: onLetter((letter) => {
        // A switch: the same signal collects a letter and puts it back.
        letter.collectedAt = letter.collectedAt ? null : new Date().toISOString()
        return { collected: letter.collectedAt !== null }
      }),
      [`${APP}.translate`]: onLetter((letter) => {
        // A letter without a translation stays unmarked, and the undefined value drops out of the
        // JSON.
        letter.isTranslated = letter.translation !== null
        return { letterTranslation: letter.translation ?? undefined }
      }),
      [`${APP}.retry_reply`]: onLetter((letter) => {
        if (letter.answerId) return
        // The second look is a closer one.
        letter.isPhotoUnclear = false
        // Counts from the later of now and the delivery: a capsule due in three days still waits
        // for its day, while a letter without a date is answered in 20 seconds. An earlier timer
        // does no harm, as `answer` reads this new time.
        letter.answerAt = Math.max(Date.now(), Date.parse(letter.deliverAt ?? '') || 0) + ANSWER_MS
        wait(letter)
        return { replyPending: false }
      }),
    },
  }
}
