/*
 * Stores the posts of a user's personas and characters with their likes and comments, and makes
 * the characters react to them. Routes read for a viewer named in a header, signals write for an
 * actor named in the envelope, and both pass through one visibility rule before an existing post
 * is shown or touched. What the characters do runs on timers after a post, a comment or a command,
 * and reaches the client through announcements. Changes to posts end by marking the shared state
 * as changed, either in the announcement, in the wrapper around the signals or directly.
 */
import { randomUUID } from 'node:crypto'
import { onSmallCommand } from '../chat/small-commands'
import type { Backend, CreateDomain, SignalHandler, SignalInput } from '../context'
import { notify } from '../engagement/notify'
import { onActing } from '../life/acting'
import { ApiFailure, isRecord, readJson, text, type RequestContext } from '../http'
import {
  ANSWERS_TO_COMMENTS,
  COMMENTS_ON_POSTS,
  FIRST_POSTS,
  POSTS_ON_REQUEST,
  TALK_BELOW_POSTS,
} from '../people/posts'
import { writesForeignLanguage } from '../writer'
import {
  activePersonaOf,
  charactersOf,
  findByVirtualAccount,
  findCharacter,
  onNewPersona,
  onPeopleGone,
  ownCharacter,
  type CharacterRecord,
} from './characters'
import { autoPostPrefOf } from './auto-post-prefs'
import { onTranslationAsked } from './content-translations'
import { areFriends } from './friends'
import { assertIdentity } from './identities'
import { mediaUrl, onMediaUseAsked, ownMediaKey } from './media'

interface Comment {
  commentId: string
  parentCommentId: string | null
  authorId: string
  body: string
  createdAt: string
}

/**
 * `userId` is the owner of the whole circle, `authorId` the persona or character who speaks.
 * `clientEventId` is null for posts no client sent. `visibleTo` holds character ids and counts
 * only in the 'selected' mode.
 */
interface Post {
  postId: string
  clientEventId: string | null
  userId: string
  authorId: string
  body: string
  images: { objectKey: string; mime: string }[]
  visibilityMode: 'public' | 'private' | 'selected'
  visibleTo: string[]
  likes: string[]
  comments: Comment[]
  createdAt: string
  /** A photo of the character's own, made when somebody asks for it. */
  photo?: { key: string; askedAt?: number }
}

const APP = 'vidavodidoraredezid'
const BASE = '/v1/friendcircle'
const HOUR = 3_600_000
const MAX_BODY = 1500
const PHOTO_MS = 7000

/** Nobody repeats below a post what was said there. */
function pick(lines: readonly string[], { comments }: Post): string {
  // With two lines of which one was already said here, the other is certain to be chosen. Once all
  // have been said, the whole list is open again, and an empty list gives an empty text.
  const fresh = lines.filter((line) => !comments.some(({ body }) => body === line))
  const from = fresh.length ? fresh : lines
  return from[Math.floor(Math.random() * from.length)] ?? ''
}

/** Posts of the user's personas and characters, with likes and talk below them. */
export const friendcircle: CreateDomain = (backend) => {
  // `posts` is replaced when people go, so everything below reads it through `state` instead of
  // keeping the array.
  const state = backend.state.slice('friendcircle', () => ({ posts: [] as Post[] }))
  onPeopleGone(backend, (userId) => {
    state.posts = state.posts.filter((post) => post.userId !== userId)
    backend.state.changed()
  })
  onNewPersona(backend, (persona, first) => first && seed(backend, state.posts, persona.ownerUserId))
  onMediaUseAsked(backend, (key) =>
    state.posts.some(({ images }) => images.some(({ objectKey }) => objectKey === key)),
  )
  onTranslationAsked(backend, ({ context, appId, kind, id }) => {
    if (appId !== APP) return null
    const own = state.posts.filter(({ userId }) => userId === context.get('session').userId)
    const found =
      kind === 'post'
        ? own.find(({ postId }) => postId === id)
        : own.flatMap(({ comments }) => comments).find(({ commentId }) => commentId === id)
    return found && { text: found.body }
  })

  // Who is looking comes from a header, as one user can have several personas. The identity is
  // checked against the session before the account is looked up.
  const viewerOf = (context: RequestContext): CharacterRecord => {
    const virtualAccountId = text(context.req.header('x-virtual-account-id')).toLowerCase()
    assertIdentity(backend, context.get('session').userId, { virtualAccountId })
    const viewer = findByVirtualAccount(backend, virtualAccountId)
    if (!viewer) throw new ApiFailure(400, 'no_active_mask', '请先选择当前身份')
    return viewer
  }
  const actorOf = ({ userId, envelope }: SignalInput): CharacterRecord => {
    const virtualAccountId = text(envelope.virtualAccountId).toLowerCase()
    assertIdentity(backend, userId, { virtualAccountId })
    const actor = findByVirtualAccount(backend, virtualAccountId)
    if (!actor) throw new ApiFailure(400, 'no_active_mask')
    return actor
  }
  const mayEdit = (actor: CharacterRecord, { authorId }: Post) => actor.id === authorId

  // The order of the checks matters. Deleted authors and other users' posts are out first, own
  // posts pass in any mode, then friendship is required, and only after that does the mode count.
  // A character's 'selected' post for c2 is thus seen by a befriended c2 and by a befriended
  // persona, but not by a character c3. 'private' matches neither of the last two lines and is
  // refused.
  const maySee = (viewer: CharacterRecord, post: Post): boolean => {
    const author = findCharacter(backend, post.authorId)
    if (!author || author.deletedAt || post.userId !== viewer.ownerUserId) return false
    if (author.id === viewer.id) return true
    if (!areFriends(backend, author.virtualAccountId, viewer.virtualAccountId)) return false
    // A character chooses only which other friends see it: the user always does.
    if (author.characterType === 'npc' && viewer.characterType === 'persona') return true
    if (post.visibilityMode === 'selected') return post.visibleTo.includes(viewer.id)
    return post.visibilityMode === 'public'
  }
  // The newest first, and for equal times the higher `postId` first, which is the order the paging
  // cursor counts on. Filtering makes a new array, so sorting leaves the stored order alone.
  const visiblePosts = (viewer: CharacterRecord) =>
    state.posts
      .filter((post) => maySee(viewer, post))
      .sort((a, b) => b.createdAt.localeCompare(a.createdAt) || b.postId.localeCompare(a.postId))

  const page = (context: RequestContext, viewer: CharacterRecord, posts: Post[]) => {
    // A missing, zero or unreadable limit becomes 30.
    const limit = Number(context.req.query('limit')) || 30
    const [time, id] = [context.req.query('beforeCreatedAt') ?? '', context.req.query('beforePostId') ?? '']
    // Both parts of the cursor are needed: if two posts share a time and the page ended on the one
    // with id 'b', the next page still takes the one with id 'a' and skips what was sent.
    const older = posts.filter(
      ({ createdAt, postId }) => !time || createdAt < time || (createdAt === time && postId < id),
    )
    const items = older.slice(0, limit)
    const last = items.at(-1)
    const hasMore = older.length > items.length
    return {
      items: items.map((post) => postToWire(backend, viewer, post)),
      hasMore,
      nextCursor: hasMore && last ? { beforeCreatedAt: last.createdAt, beforePostId: last.postId } : null,
    }
  }

  // Gives the same 404 for a post that is gone, belongs to another user or may not be seen, so a
  // client cannot tell these apart.
  const find = (input: SignalInput): Post => {
    const found = state.posts.find(
      (post) => post.postId === input.payload.postId && post.userId === input.userId,
    )
    if (!found || !maySee(actorOf(input), found))
      throw new ApiFailure(404, 'post_not_found', '这条朋友圈已经不在了')
    return found
  }
  // Likes and comments set by timers are saved through this call, as `say` and the pushing of a
  // like do not mark the state themselves.
  const announce = (post: Post, what: object) => {
    backend.state.changed()
    backend.hub.command(post.userId, {
      appId: APP,
      commandType: 'friendcircle.engagement_updated',
      payload: { postId: post.postId, ...what },
    })
  }
  const say = (post: Post, author: CharacterRecord, body: string, parentCommentId: string | null = null) => {
    const comment: Comment = {
      commentId: randomUUID(),
      parentCommentId,
      authorId: author.id,
      body,
      createdAt: new Date().toISOString(),
    }
    post.comments.push(comment)
    return comment
  }
  /** A friend says something to somebody, who hears of it also while looking elsewhere. */
  const tell = (post: Post, friend: CharacterRecord, body: string, toId: string, parentId?: string) => {
    const { commentId } = say(post, friend, body, parentId)
    announce(post, { inserted: 1 })
    // The comment is stored and announced for anybody, but a notification goes out just when it is
    // meant for the persona in use. For another persona or a character it ends here.
    if (toId !== activePersonaOf(backend, post.userId)?.id) return
    notify(backend, post.userId, {
      source: 'friendcircle',
      category: 'comment',
      title: friend.displayName,
      body,
      imageUrl: friend.avatarUrl || null,
      target: 'friendcircle_post',
      params: { postId: post.postId, commentId },
      thread: `friendcircle:${post.postId}`,
    })
  }
  /** Characters who are friends of the author and may see the post. */
  const audienceOf = (post: Post): CharacterRecord[] =>
    charactersOf(backend, post.userId).filter(
      (each) => each.characterType === 'npc' && each.id !== post.authorId && maySee(each, post),
    )

  /** One after the other they like what they see, and say something. */
  const react = (post: Post) => {
    // The audience is taken once, at the start, and cut to three friends. They like after 2600,
    // 5000 and 7400 ms; the first two also comment, after 5200 and 8800 ms, so each like comes
    // before its comment.
    audienceOf(post)
      .slice(0, 3)
      .forEach((friend, index) => {
        backend.later(2600 + index * 2400, () => {
          // The post may have been deleted during the wait; without this check a like would be
          // announced for a post that no longer exists.
          if (!state.posts.includes(post)) return
          if (!post.likes.includes(friend.id)) post.likes.push(friend.id)
          announce(post, { liked: 1 })
        })
        if (index > 1) return
        backend.later(5200 + index * 3600, () => {
          if (!state.posts.includes(post)) return
          tell(post, friend, pick(COMMENTS_ON_POSTS, post), post.authorId)
        })
      })
  }
  const photoSettings = backend.state.slice<Record<string, { imageEnabled: boolean; autoView: boolean }>>(
    'friendcircleImages',
    () => ({}),
  )
  // Asking also stores the defaults, so the caller gets the kept object and may change it in
  // place.
  const photoSettingsOf = (id: string) => (photoSettings[id] ??= { imageEnabled: true, autoView: false })
  const postSomething = (character: CharacterRecord, audience: Partial<Post> = {}) => {
    const own = state.posts.filter(({ authorId }) => authorId === character.id).map(({ body }) => body)
    // Takes the first idea this character has not posted yet, compared by body. When all are used
    // up, the first one comes again.
    const { body, photo } = POSTS_ON_REQUEST.find((idea) => !own.includes(idea.body)) ?? POSTS_ON_REQUEST[0]!
    const { imageEnabled, autoView } = photoSettingsOf(character.id)
    // Spread in this order so that `audience` overrides the public visibility of `characterPost`.
    // The photo is left out when images are off for the character; with `autoView` it counts as
    // asked for from the start.
    const post: Post = {
      ...characterPost(character, body),
      ...(photo && imageEnabled && { photo: { key: photo, ...(autoView && { askedAt: Date.now() }) } }),
      ...audience,
    }
    state.posts.push(post)
    backend.state.changed()
    react(post)
  }
  onSmallCommand(backend, 'friendcircle_request', ({ character }) =>
    backend.later(7000, () => postSomething(character)),
  )
  // Whom the user follows post by themselves, for those whom the user has chosen.
  onActing(backend, 'friendcircle', ({ character }) => {
    const {
      enabled,
      autoVisibilityMode: visibilityMode,
      autoVisibleFriends,
    } = autoPostPrefOf(backend, character.id)
    if (!enabled) return false
    postSomething(character, {
      visibilityMode,
      visibleTo: autoVisibleFriends.map(({ characterId }) => characterId),
    })
  })

  // If the handler throws, the change is not marked and no answer is given, so handlers have to
  // check before they change anything. A handler without a result is answered with an empty
  // object.
  const saved =
    (handle: (input: SignalInput) => Record<string, unknown> | void): SignalHandler =>
    (input) => {
      const ack = handle(input) ?? {}
      backend.state.changed()
      return ack
    }
  const comment = (input: SignalInput, parentCommentId: string | null) => {
    const post = find(input)
    const actor = actorOf(input)
    const body = text(input.payload.body)
    if (!body) throw new ApiFailure(400, 'comment_required')
    const said = say(post, actor, body, parentCommentId)
    const parent = post.comments.find(({ commentId }) => commentId === parentCommentId)
    // The one spoken to is the author of the comment answered, or the post's author if there is
    // none or it cannot be found. A character answers, a persona does not, and nobody answers
    // themselves.
    const answering = findCharacter(backend, parent?.authorId ?? post.authorId)
    if (answering?.characterType === 'npc' && answering.id !== actor.id) {
      backend.later(3400, () => {
        // A comment deleted within the 3.4 seconds gets no answer. Otherwise the answer hangs
        // below it and is addressed to whoever wrote it.
        if (!post.comments.includes(said)) return
        tell(post, answering, pick(ANSWERS_TO_COMMENTS, post), actor.id, said.commentId)
      })
    }
    return { commentId: said.commentId }
  }
  const commentOf = (input: SignalInput) => {
    const post = find(input)
    const found = post.comments.find(({ commentId }) => commentId === input.payload.commentId)
    if (!found || !mayEdit(actorOf(input), post)) throw new ApiFailure(404, 'comment_not_found')
    return { post, found }
  }

  const settingsPath = `${BASE}/image-settings/:id`
  const settingsOf = (context: RequestContext) => {
    const { id } = ownCharacter(backend, context.get('session').userId, context.req.param('id') ?? '')
    return photoSettingsOf(id)
  }

  return {
    routes(app) {
      app.get(settingsPath, (context) => context.json(settingsOf(context)))
      app.patch(settingsPath, async (context) => {
        const { imageEnabled, autoView } = await readJson(context)
        const settings = settingsOf(context)
        if (typeof imageEnabled === 'boolean') settings.imageEnabled = imageEnabled
        if (typeof autoView === 'boolean') settings.autoView = autoView
        backend.state.changed()
        return context.json(settings)
      })
      app.post(`${BASE}/posts/:id/image`, (context) => {
        const viewer = viewerOf(context)
        const post = visiblePosts(viewer).find(({ postId }) => postId === context.req.param('id'))
        if (!post?.photo) throw new ApiFailure(404, 'post_not_found')
        // The first asking counts: repeating it does not start the seven seconds again.
        post.photo.askedAt ??= Date.now()
        backend.state.changed()
        return context.json({ status: 'processing', item: postToWire(backend, viewer, post) })
      })
      app.get(`${BASE}/feed`, (context) => {
        const viewer = viewerOf(context)
        const isMine = context.req.query('scope') === 'mine'
        const posts = visiblePosts(viewer).filter(({ authorId }) => !isMine || authorId === viewer.id)
        return context.json(page(context, viewer, posts))
      })
      app.get(`${BASE}/characters/:id/feed`, (context) => {
        const viewer = viewerOf(context)
        const { id, displayName, avatarUrl, characterType } = ownCharacter(
          backend,
          context.get('session').userId,
          context.req.param('id'),
        )
        const posts = visiblePosts(viewer).filter(({ authorId }) => authorId === id)
        const profile = { displayName, avatarUrl, characterType }
        return context.json({ ...page(context, viewer, posts), profile })
      })
      app.get(`${BASE}/posts/:id`, (context) => {
        const viewer = viewerOf(context)
        const post = visiblePosts(viewer).find(({ postId }) => postId === context.req.param('id'))
        return context.json({ item: post ? postToWire(backend, viewer, post) : null })
      })
      app.get(`${BASE}/posts/:id/comments`, (context) => {
        const viewer = viewerOf(context)
        const post = visiblePosts(viewer).find(({ postId }) => postId === context.req.param('id'))
        // The limit counts from the end: the latest comments are kept, in the order they were
        // made.
        const limit = Number(context.req.query('limit')) || 100
        return context.json({
          comments: (post?.comments ?? []).slice(-limit).map((each) => commentToWire(backend, each)),
        })
      })
      app.post(`${BASE}/read`, async (context) => {
        await readJson(context)
        return context.json({ ok: true })
      })
    },
    signals: {
      'friendcircle.post.create': saved((input) => {
        const { payload, userId, clientEventId } = input
        const actor = actorOf(input)
        // Anything but a list counts as no images, and entries that are no records are dropped
        // before the count of nine is checked.
        const images = (Array.isArray(payload.images) ? payload.images : []).filter(isRecord)
        const body = text(payload.body)
        if ((!body && !images.length) || body.length > MAX_BODY || images.length > 9) {
          throw new ApiFailure(400, 'friendcircle_post_invalid')
        }
        // An unknown or missing mode becomes 'public'. The selected friends may come as one id or
        // as a list, since both are flattened into one.
        const mode = text(payload.visibilityMode)
        const post: Post = {
          postId: randomUUID(),
          clientEventId,
          userId,
          authorId: actor.id,
          body,
          images: images.map(({ objectKey, mime }) => ({
            objectKey: ownMediaKey(backend, userId, objectKey),
            mime: text(mime),
          })),
          visibilityMode: mode === 'private' || mode === 'selected' ? mode : 'public',
          visibleTo: [payload.selectedFriendCharacterIds].flat().map(text).filter(Boolean),
          likes: [],
          comments: [],
          createdAt: new Date().toISOString(),
        }
        state.posts.push(post)
        react(post)
        return { postId: post.postId }
      }),
      'friendcircle.post.edit': saved((input) => {
        const post = find(input)
        const body = text(input.payload.body)
        if (!mayEdit(actorOf(input), post)) throw new ApiFailure(403, 'forbidden')
        if (!body || body.length > MAX_BODY) throw new ApiFailure(400, 'friendcircle_post_invalid')
        post.body = body
      }),
      'friendcircle.post.delete': saved((input) => {
        const post = find(input)
        if (!mayEdit(actorOf(input), post)) throw new ApiFailure(403, 'forbidden')
        state.posts.splice(state.posts.indexOf(post), 1)
      }),
      'friendcircle.post.like': saved((input) => {
        const { likes } = find(input)
        const { id } = actorOf(input)
        if (!likes.includes(id)) likes.push(id)
      }),
      'friendcircle.post.unlike': saved((input) => {
        // Keeps hold of the post, not of its `likes` as above, because the list is replaced.
        const post = find(input)
        const { id } = actorOf(input)
        post.likes = post.likes.filter((each) => each !== id)
      }),
      'friendcircle.post.comment': saved((input) => comment(input, null)),
      'friendcircle.comment.reply': saved((input) => comment(input, text(input.payload.parentCommentId))),
      'friendcircle.comment.edit': saved((input) => {
        commentOf(input).found.body = text(input.payload.body)
      }),
      'friendcircle.comment.delete': saved((input) => {
        const { post, found } = commentOf(input)
        post.comments.splice(post.comments.indexOf(found), 1)
      }),
      'friendcircle.continue_comment.request': saved((input) => {
        const post = find(input)
        const author = findCharacter(backend, post.authorId)
        const talk = audienceOf(post)
        // The author is left out of the audience, so a character author is put in second place
        // here: with friends x and y and author a the talk is x, a, y, and the first two speak,
        // after 2400 and 5200 ms. Without any friend, the author speaks alone.
        if (author?.characterType === 'npc') talk.splice(1, 0, author)
        talk.slice(0, 2).forEach((friend, index) =>
          backend.later(2400 + index * 2800, () => {
            say(post, friend, pick(TALK_BELOW_POSTS, post))
            announce(post, { inserted: 1 })
          }),
        )
      }),
    },
  }
}

function seed(backend: Backend, posts: Post[], userId: string): void {
  const people = charactersOf(backend, userId)
  // Likes are given by `manner`, not by id; a name nobody of this user has becomes an empty id and
  // is filtered out below.
  const idOf = (key: string) => people.find(({ manner }) => manner === key)?.id ?? ''
  for (const author of people) {
    // The times lie back by `hoursAgo`, so 2 gives a post from 7,200,000 ms before now. Photos
    // start without having been asked for.
    for (const { body, hoursAgo, likes = [], photo } of FIRST_POSTS[author.manner ?? ''] ?? []) {
      posts.push({
        ...characterPost(author, body),
        ...(photo && { photo: { key: photo } }),
        likes: likes.map(idOf).filter(Boolean),
        createdAt: new Date(Date.now() - hoursAgo * HOUR).toISOString(),
      })
    }
  }
  backend.state.changed()
}

/**
 * The base for posts written by characters; what callers spread after it replaces these values,
 * such as the time and the likes in `seed`.
 */
const characterPost = ({ id, ownerUserId }: CharacterRecord, body: string): Post => ({
  postId: randomUUID(),
  clientEventId: null,
  userId: ownerUserId,
  authorId: id,
  body,
  images: [],
  visibilityMode: 'public',
  visibleTo: [],
  likes: [],
  comments: [],
  createdAt: new Date().toISOString(),
})

/**
 * What the viewer gets depends on whether the post is theirs: the chosen friends are listed for
 * the author alone. A finished photo comes after the images in the object and so takes the place
 * of `media`. An author who cannot be found is sent with empty names and as a character.
 */
function postToWire(backend: Backend, viewer: CharacterRecord, post: Post) {
  const author = findCharacter(backend, post.authorId)
  const isMine = post.authorId === viewer.id
  const nameOf = (id: string) => findCharacter(backend, id)?.displayName ?? ''
  return {
    postId: post.postId,
    clientEventId: post.clientEventId,
    authorCharacterId: post.authorId,
    authorVirtualAccountId: author?.virtualAccountId ?? '',
    authorCharacterType: author?.characterType ?? 'npc',
    author: {
      displayName: author?.displayName ?? '',
      characterName: author?.displayName ?? '',
      avatarUrl: author?.avatarUrl ?? '',
    },
    isMine,
    canManage: isMine,
    body: post.body,
    media: post.images.map(({ objectKey, mime }) => ({ objectKey, mime, url: mediaUrl(objectKey) })),
    ...(post.photo && photoToWire(post.photo, backend.settings.instant)),
    visibilityMode: post.visibilityMode,
    visibleFriends: isMine
      ? post.visibleTo.flatMap((id) => {
          const friend = findCharacter(backend, id)
          if (!friend) return []
          const { displayName, avatarUrl, virtualAccountId } = friend
          return { characterId: id, virtualAccountId, displayName, avatarUrl }
        })
      : [],
    source: author?.characterType === 'npc' ? 'npc_auto' : 'user',
    canRequestZhTranslation: author ? author.characterType === 'npc' && writesForeignLanguage(author) : false,
    zhTranslation: null,
    likedBy: post.likes.map((characterId) => ({ characterId, displayName: nameOf(characterId) })),
    likeCount: post.likes.length,
    createdAt: post.createdAt,
  }
}

/**
 * The state is worked out from the clock at each reading; no timer finishes a photo. Asked for 3
 * seconds ago it is 'processing', 7 seconds ago 'completed', and without `askedAt` it stays
 * 'idle', even in instant mode. The url is sent just when it is ready.
 */
function photoToWire({ key, askedAt }: NonNullable<Post['photo']>, isInstant: boolean) {
  const isReady = askedAt !== undefined && (isInstant || Date.now() - askedAt >= PHOTO_MS)
  const objectKey = `images/generate/${key}.svg`
  return {
    imageStatus: isReady ? 'completed' : askedAt === undefined ? 'idle' : 'processing',
    ...(isReady && { media: [{ objectKey, url: mediaUrl(objectKey) }] }),
  }
}

function commentToWire(backend: Backend, comment: Comment) {
  const author = findCharacter(backend, comment.authorId)
  const { commentId, parentCommentId, authorId, body, createdAt } = comment
  return {
    commentId,
    parentCommentId,
    authorCharacterId: authorId,
    author: { displayName: author?.displayName ?? '' },
    body,
    createdAt,
    source: author?.characterType === 'npc' ? 'npc' : 'user',
    canRequestZhTranslation: false,
    zhTranslation: null,
  }
}
