/*
 * Keeps notebooks of entries and comments, each belonging to a user together with one of their
 * virtual accounts. Reads come in over the routes and changes over the signals, and both first
 * establish the owner, then look things up among that owner's records only. Comments are stored in
 * the same list as entries and differ by having a hostItemId, so moving and deleting must take
 * them along. Signal handlers run through one wrapper that marks the state as changed once they
 * succeed. Listeners cover removed people, media still in use and translated comments.
 */
import { commentInNotebook, fillNotebook } from '../collect/demo'
import { mediaWordRoutes } from '../collect/media-words'
import { MAX_BODY, bodyOf, newEntry, peopleOf, timeOf } from '../collect/new-entry'
import { MAX_COMMENTS, answerTo, inviteReader, newComment } from '../collect/readers'
import { entryToWire, folderToWire, readPage } from '../collect/reading'
import {
  addFolder,
  entriesOf,
  findEntry,
  findFolder,
  foldersOf,
  notebooksIn,
  type Entry,
  type Owner,
} from '../collect/records'
import type { CreateDomain, SignalHandler, SignalInput } from '../context'
import { ApiFailure, isRecord, readJson, text, type RequestContext } from '../http'
import { onPeopleGone } from './characters'
import { onTranslationAsked } from './content-translations'
import { assertIdentity } from './identities'
import { onMediaUseAsked, ownMediaKey } from './media'

const APP = 'radezazeravavu'
const BASE = `/v1/${APP}`
const MAX_NAME = 40

type Handler = (owner: Owner, payload: Record<string, unknown>) => Record<string, unknown> | void

/** Each persona's notebooks: what they have collected and written, and what characters say about it. */
export const collect: CreateDomain = (backend) => {
  // Goes by user and not by account, so the notebooks of all personas of that user go together.
  onPeopleGone(backend, (userId) => {
    const notebooks = notebooksIn(backend)
    notebooks.folders = notebooks.folders.filter((each) => each.userId !== userId)
    notebooks.entries = notebooks.entries.filter((each) => each.userId !== userId)
    backend.state.changed()
  })
  // A file counts as used if an entry holds it or a notebook shows it as a cover photo; looking at
  // entries alone would miss the covers.
  onMediaUseAsked(backend, (key) => {
    const { folders, entries } = notebooksIn(backend)
    return (
      entries.some(({ media }) => media.some(({ objectKey }) => objectKey === key)) ||
      folders.some(({ look }) => coverPhotos(look).some(({ objectKey }) => objectKey === key))
    )
  })
  onTranslationAsked(backend, ({ context, appId, kind, id }) => {
    if (appId !== APP || kind !== 'comment') return null
    // The hostItemId must be set, so an ordinary entry is not translated under the kind "comment".
    const comment = entriesOf(backend, askedBy(context)).find((each) => each.id === id && each.hostItemId)
    if (!comment) return null
    const { bodyText } = comment
    return {
      text: bodyText,
      translated(zhTranslation) {
        // The translation belongs to the text as it was when asked for. If the comment has been
        // edited since, the result is dropped instead of being put beside other words.
        if (comment.bodyText !== bodyText) return
        comment.zhTranslation = zhTranslation
        backend.state.changed()
        // The translation arrives after the request was taken, so the client is told which item to
        // read again.
        backend.hub.command(comment.userId, {
          appId: APP,
          commandType: 'collection.item.updated',
          payload: { folderId: comment.folderId, itemId: comment.id },
        })
      },
    }
  })

  const ownerOf = (userId: string, account: unknown): Owner => {
    // Lower-cased before the check and before it becomes part of the owner, so that different
    // spellings of an account lead to the same notebooks.
    const virtualAccountId = text(account).toLowerCase()
    assertIdentity(backend, userId, { virtualAccountId })
    return { userId, account: virtualAccountId }
  }
  const askedBy = (context: RequestContext) =>
    ownerOf(context.get('session').userId, context.req.header('x-virtual-account-id'))
  // The identity is checked before the handler runs. If the handler throws, the state is not
  // reported as changed, so handlers should do their checks before they write. One that returns
  // nothing is acknowledged with an empty object.
  const handled =
    (handle: Handler): SignalHandler =>
    ({ userId, envelope, payload }: SignalInput) => {
      const ack = handle(ownerOf(userId, envelope.virtualAccountId), payload) ?? {}
      backend.state.changed()
      return ack
    }
  // For signals about one existing entry: finds it among the owner's own, applies the change and
  // answers with its place. The place is read after the change, so a move reports the new
  // notebook.
  const changed =
    (change: (entry: Entry, payload: Record<string, unknown>, owner: Owner) => void): SignalHandler =>
    (input) =>
      handled((owner, payload) => {
        const entry = findEntry(backend, owner, payload.itemId)
        change(entry, payload, owner)
        return placeOf(entry)
      })(input)
  const lookOf = ({ userId }: Owner, payload: Record<string, unknown>) => {
    // The folder id only addresses the notebook and must not end up in its look.
    const { folderId: _id, ...look } = payload
    const name = text(look.name)
    // The name must have 1 to 40 characters once text has read it.
    if (!name || name.length > MAX_NAME) throw new ApiFailure(400, 'collection_folder_name_invalid')
    // Every cover photo must be the user's own file, otherwise the whole look is refused.
    for (const { objectKey } of coverPhotos(look)) ownMediaKey(backend, userId, objectKey)
    return { ...look, name }
  }

  return {
    routes(app) {
      mediaWordRoutes(app, backend, BASE)
      app.get(`${BASE}/folders`, (context) =>
        context.json({
          folders: foldersOf(backend, askedBy(context)).map((each) => folderToWire(backend, each)),
        }),
      )
      app.get(`${BASE}/folders/:id/items`, (context) =>
        context.json(readPage(backend, askedBy(context), context.req.param('id'), context.req.query())),
      )
      app.get(`${BASE}/items/:id`, (context) =>
        context.json({ item: entryToWire(findEntry(backend, askedBy(context), context.req.param('id'))) }),
      )
    },
    control(app) {
      /** Entries of every kind over three months: `{userId, count?}`. */
      app.post('/collect/fill', async (context) => {
        const { userId, count } = await readJson(context)
        return context.json(fillNotebook(backend, text(userId), Number(count)))
      })
      /** 林夏 writes below an entry: `{userId, itemId, body}`. */
      app.post('/collect/comment', async (context) => {
        const { userId, itemId, body } = await readJson(context)
        commentInNotebook(backend, text(userId), text(itemId), text(body))
        return context.json({})
      })
    },
    signals: {
      'collection.folder.create': handled((owner, payload) => {
        foldersOf(backend, owner)
        return { collectionFolderId: addFolder(backend, owner, lookOf(owner, payload)).id }
      }),
      'collection.folder.update': handled((owner, payload) => {
        // The look is replaced as a whole, so a field left out of the payload is gone afterwards.
        findFolder(backend, owner, payload.folderId).look = lookOf(owner, payload)
      }),
      'collection.folder.set_default': handled((owner, payload) => {
        // Found before the loop, so an unknown id fails while the old default is still set. The
        // loop then leaves exactly one default.
        const chosen = findFolder(backend, owner, payload.folderId)
        for (const each of foldersOf(backend, owner)) each.isDefault = each === chosen
      }),
      'collection.folder.delete': handled((owner, payload) => {
        const gone = findFolder(backend, owner, payload.folderId)
        const home = foldersOf(backend, owner).find(({ isDefault }) => isDefault)
        if (!home || gone === home) throw new ApiFailure(409, 'collection_folder_is_default')
        // The entries move before the notebook goes, so none is left pointing at a missing one.
        // Comments carry a folderId of their own and move in the same pass.
        for (const entry of entriesOf(backend, owner)) {
          if (entry.folderId === gone.id) entry.folderId = home.id
        }
        const notebooks = notebooksIn(backend)
        notebooks.folders = notebooks.folders.filter((each) => each !== gone)
      }),
      'collection.ingest': handled((owner, payload) => {
        const { sourceAppId, sourceKind, sourceRef, folderId } = payload
        // A moment's photo and its inner voice are two things to keep.
        const known = entriesOf(backend, owner).find(
          (each) =>
            sourceRef &&
            each.sourceAppId === sourceAppId &&
            each.sourceKind === (text(sourceKind) || 'manual') &&
            each.sourceRef === sourceRef,
        )
        // Sending the same thing again is no error: the answer gives the place of the first copy,
        // wherever it is by now, and nothing is written.
        if (known) return { ...placeOf(known), alreadyCollected: true }
        // A notebook that is named must exist; the default one is used only when none is named.
        const folder = folderId
          ? findFolder(backend, owner, folderId)
          : foldersOf(backend, owner).find(({ isDefault }) => isDefault)
        if (!folder) throw new ApiFailure(409, 'collection_no_default_folder')
        const entry = newEntry(backend, owner, folder.id, payload)
        notebooksIn(backend).entries.push(entry)
        inviteReader(backend, entry, entry.bodyText)
        // The entry is kept even if the wanted reader was not accepted, and the flag tells the
        // sender so.
        const isDropped = Boolean(payload.audienceCharacterId) && !entry.audienceCharacterId
        return { ...placeOf(entry), ...(isDropped && { audienceDropped: true }) }
      }),
      'collection.comment.create': handled((owner, payload) => {
        const host = findEntry(backend, owner, payload.hostItemId)
        const comments = entriesOf(backend, owner).filter(({ hostItemId }) => hostItemId === host.id)
        // Comments go one level deep: a comment cannot be a host itself. An answer to a comment is
        // stored under the same host.
        if (host.hostItemId || comments.length >= MAX_COMMENTS) {
          throw new ApiFailure(409, 'collection_comments_full', '评论已满')
        }
        const body = bodyOf(payload).trim()
        if (!body) throw new ApiFailure(400, 'collection_comment_empty')
        // The parent is sought among this host's comments only. An unknown parent makes it a plain
        // comment, not an error.
        const parent = comments.find(({ id }) => id === payload.parentCommentItemId)
        // The order of the spreads matters: what answerTo gives wins over the people named in the
        // payload.
        const comment = newComment(host, body, {
          ...peopleOf(backend, owner, payload),
          ...(parent && answerTo(parent)),
        })
        notebooksIn(backend).entries.push(comment)
        // The host is the subject and the comment is passed along as what the reader is invited to
        // respond to.
        inviteReader(backend, host, body, comment)
        return placeOf(comment)
      }),
      /** What a recording says and pictures show, for the reader who waits for it. */
      'collection.audience.ready': changed((entry, { transcript, descriptions }) => {
        const seen = (Array.isArray(descriptions) ? descriptions : []).filter(isRecord)
        const said = [text(transcript), ...seen.map(({ description }) => text(description))]
        // An entry with text already went to its reader on ingest, so this is for entries without
        // any. The transcript comes first, then the descriptions, one per line with empty ones
        // left out; the entry itself stays unchanged.
        if (!entry.bodyText) inviteReader(backend, entry, said.filter(Boolean).join('\n'))
      }),
      'collection.item.manual.update': changed((entry, payload, owner) => {
        // Collected things keep their title, time and people; only entries of the kind "manual"
        // can be rewritten here. All these fields are set at once, so a missing title becomes
        // null.
        if (entry.sourceKind !== 'manual') throw new ApiFailure(409, 'collection_item_not_manual')
        Object.assign(entry, {
          title: text(payload.title) || null,
          bodyText: bodyOf(payload),
          occurredAt: timeOf(payload.occurredAt),
          ...peopleOf(backend, owner, payload),
        })
      }),
      'collection.item.body.update': changed((entry, payload) => {
        const bodyText = bodyOf(payload)
        // Compared before the new text is written. A translation survives only if the text stays
        // the same.
        if (entry.bodyText !== bodyText) delete entry.zhTranslation
        entry.bodyText = bodyText.slice(0, MAX_BODY)
      }),
      'collection.item.appearance.update': changed((entry, { appearance }) => {
        // Anything but an object leaves the appearance as it was, and the signal is still
        // acknowledged.
        if (isRecord(appearance)) entry.appearance = appearance
      }),
      'collection.item.move': changed((entry, { folderId }, owner) => {
        const { id } = findFolder(backend, owner, folderId)
        for (const each of entriesOf(backend, owner)) {
          // The comments move with their entry, because each stores its notebook itself.
          if (each === entry || each.hostItemId === entry.id) each.folderId = id
        }
      }),
      'collection.delete': changed((entry) => {
        const notebooks = notebooksIn(backend)
        // Deleting an entry takes its comments along, while deleting a comment removes just that
        // one, as no record has a comment for its host. The answer can still name the place, since
        // the entry object outlives its removal from the list.
        notebooks.entries = notebooks.entries.filter((each) => each !== entry && each.hostItemId !== entry.id)
      }),
    },
  }
}

const placeOf = ({ id, folderId }: Entry) => ({ collectionItemId: id, collectionFolderId: folderId })

/**
 * Reads a look of any shape: without a layout list there are no photos, and parts that are not
 * objects or not photos are passed over. The ownership check and the media-in-use check share it,
 * so they agree on what a cover photo is.
 */
function coverPhotos({ coverLayout }: Record<string, unknown>): Record<string, unknown>[] {
  return (Array.isArray(coverLayout) ? coverLayout : [])
    .filter(isRecord)
    .filter(({ kind }) => kind === 'photo')
}
