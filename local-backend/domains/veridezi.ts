/*
 * Runs a made-up short-post feed with comments, trending topics, search and private messages.
 * Every request or signal goes through `mine`, which finds the active persona's account or makes a
 * seeded one; the persona's id doubles as its blogger id. Routes answer at once from that account,
 * while what bloggers write comes later from `backend.later` timers, which change the same account
 * and then call `tell` so that the phone fetches again. All accounts sit in one state slice. `say`
 * and `tell` report the change themselves; other code that writes to an account has to call
 * `backend.state.changed()`.
 */
import { randomUUID } from 'node:crypto'
import { portraitOf } from '../art/lenses'
import type { CreateDomain, SignalHandler, SignalInput } from '../context'
import { notify } from '../engagement/notify'
import { announceSummary, onBadgesAsked } from '../engagement/summary'
import { ApiFailure, isRecord, readJson, text, type RequestContext } from '../http'
import {
  ABOUT_LINES,
  BLOGGERS,
  COMMENT_LINES,
  DM_LINES,
  INVITE_TEXT,
  POST_LINES,
  REPLY_LINES,
  TOPICS,
} from '../people/bloggers'
import { MARKETPLACE } from '../people/marketplace'
import { portraitUrl } from '../people/portraits'
import { activePersonaOf, findCharacter, onPeopleGone } from './characters'
import { addMarketplaceFriend } from './marketplace'
import { onMediaUseAsked, ownMediaUrl } from './media'

/**
 * `bloggerId` is either a key from `people` or the id of a persona. `parentCommentId` is null for
 * a comment that answers no other.
 */
interface Comment {
  commentId: string
  parentCommentId: string | null
  bloggerId: string
  body: string
  createdAt: string
}

/**
 * `likes` and `reposts` are made-up base numbers, while `likedBy` and `favoritedBy` hold the ids
 * of personas who really pressed the button; `postToWire` adds them up. `createdAt` also marks the
 * place in the feed from which the next page starts.
 */
interface Post {
  postId: string
  bloggerId: string
  text: string
  images: { url: string; mime?: string }[]
  createdAt: string
  likes: number
  reposts: number
  likedBy: string[]
  favoritedBy: string[]
  comments: Comment[]
  /** Of a topic or a search. */
  about?: string
}

/**
 * `payload` belongs to invites and says whether they were accepted; plain texts and
 * acknowledgements have none. `editedAt` stays null until the sender changes the text.
 */
interface Message {
  dmMessageId: string
  senderBloggerId: string
  recipientBloggerId: string
  body: string
  messageKind: 'text' | 'wechat_invite' | 'wechat_invite_ack'
  payload?: { state: 'pending' | 'accepted' }
  createdAt: string
  editedAt: string | null
}

/**
 * One conversation with one blogger, its messages in the order they were said. Nothing is marked
 * per message: `readAt` alone decides what is unread.
 */
interface Talk {
  dmConversationId: string
  peerId: string
  messages: Message[]
  readAt: string
}

/**
 * The last message alone decides. If the user wrote last, the talk counts as read, whatever came
 * before. A message with exactly the time of `readAt` is read too, and an empty talk is never
 * unread.
 */
const isUnread = ({ peerId, messages, readAt }: Talk): boolean => {
  const last = messages.at(-1)
  return last !== undefined && last.senderBloggerId === peerId && last.createdAt > readAt
}

/** Each persona has an account of its own, and sees its own feed. */
interface Account {
  userId: string
  name?: string
  bio: string
  avatarUrl?: string | null
  following: string[]
  posts: Post[]
  topics: { topicId: string; label: string }[]
  searches: Record<string, string>
  talks: Talk[]
}

const APP = 'veridezi'
const ROOT = '/v1/x'
const HOUR = 3_600_000
/** Whoever has the conversation open has read an answer by then, and needs no notice of it. */
const READ_MS = 1500
/**
 * The list must not be empty: the `!` hides an `undefined` that would otherwise come out.
 */
const pick = <T>(items: readonly T[]): T => items[Math.floor(Math.random() * items.length)]!
const now = () => new Date().toISOString()

/**
 * Everyone who can write on the feed besides the persona, fixed at load. The marketplace
 * characters come first, so the seeded posts go to them first.
 */
const people = [
  ...MARKETPLACE.map(({ key, displayName, profile }) => ({
    id: key,
    name: displayName,
    bio: text(profile.role_summary),
    avatarUrl: portraitUrl(key),
  })),
  ...BLOGGERS.map(({ key, name, bio }) => ({
    id: key,
    name,
    bio,
    avatarUrl: portraitUrl(key),
  })),
]

/** The short-post feed: bloggers write when they are asked, below posts, and in private. */
export const veridezi: CreateDomain = (backend) => {
  const state = backend.state.slice('veridezi', () => ({ accounts: {} as Record<string, Account> }))
  // Accounts are keyed by persona id, so the user id handed to this callback isn't needed: each
  // account whose persona can't be found any more is dropped, with its posts and talks.
  onPeopleGone(backend, () => {
    for (const id of Object.keys(state.accounts)) {
      if (!findCharacter(backend, id)) delete state.accounts[id]
    }
  })
  onBadgesAsked(backend, (userId) => {
    // Without an active persona, or before its account exists, there are no talks and the badge
    // shows 0. Asking for badges therefore never makes an account.
    const talks = state.accounts[activePersonaOf(backend, userId)?.id ?? '']?.talks ?? []
    return { [`shell.app.${APP}`]: talks.filter(isUnread).length }
  })
  // Searches the accounts as one piece of text, which covers avatars and post images at any depth.
  // A key that merely occurs in a written text counts as in use as well.
  onMediaUseAsked(backend, (key) => JSON.stringify(state.accounts).includes(key))

  // Cubing the random number makes small counts common and large ones rare: 0.5 gives 500 likes
  // and 25 reposts, 0.9 gives 2916 and 145. `more` is spread last, so whatever the caller passes
  // replaces these values.
  const newPost = (bloggerId: string, body: string, more: Partial<Post> = {}): Post => ({
    postId: randomUUID(),
    bloggerId,
    text: body,
    images: [],
    createdAt: now(),
    likes: Math.floor(Math.random() ** 3 * 4000),
    reposts: Math.floor(Math.random() ** 3 * 200),
    likedBy: [],
    favoritedBy: [],
    comments: [],
    ...more,
  })
  // Spreads the first posts over the past hours, each with its own time. The first is 0.4 × 1.7 =
  // 0.68 hours old, the ninth 8.4 × 1.7 = 14.28 hours. The remainder starts over with the first
  // person if there are fewer people than lines.
  const seed = (): Post[] =>
    POST_LINES.slice(0, 9).map((line, index) =>
      newPost(people[index % people.length]!.id, line, {
        createdAt: new Date(Date.now() - (index + 0.4) * 1.7 * HOUR).toISOString(),
      }),
    )

  /** The persona is the blogger. */
  const mine = (userId: string): { id: string; account: Account } => {
    const persona = activePersonaOf(backend, userId)
    if (!persona) throw new ApiFailure(400, 'no_active_mask', '请先选择当前身份')
    // The account is made the first time a persona turns up, whether by a route or a signal; later
    // calls leave it as it is. `userId` notes whose persona it was then.
    state.accounts[persona.id] ??= {
      userId,
      bio: '',
      following: [],
      posts: seed(),
      topics: TOPICS.slice(0, 7).map((label) => ({ topicId: randomUUID(), label })),
      searches: {},
      talks: [],
    }
    return { id: persona.id, account: state.accounts[persona.id]! }
  }
  const ofRequest = (context: RequestContext) => mine(context.get('session').userId)

  // Looks among the fixed people first, then among personas. An id that fits neither gives empty
  // texts instead of an error, so a post or message can still be shown when its writer is unknown.
  const bloggerOf = (bloggerId: string) => {
    const blogger = people.find(({ id }) => id === bloggerId)
    if (blogger) return blogger
    const persona = findCharacter(backend, bloggerId)
    const account = state.accounts[bloggerId]
    // The avatar has three cases: `undefined` means never set here, so the persona's own picture
    // is used; null means the user removed it, so there is none; otherwise the stored address is
    // taken. That is why `??` alone would not do.
    return {
      id: bloggerId,
      name: account?.name ?? persona?.displayName ?? '',
      bio: account?.bio ?? '',
      avatarUrl: account?.avatarUrl === undefined ? (persona?.avatarUrl ?? '') : (account.avatarUrl ?? ''),
    }
  }
  const face = (bloggerId: string) => {
    const { name, avatarUrl } = bloggerOf(bloggerId)
    return { displayName: name, avatarUrl }
  }
  // For the persona itself the numbers follow from what it did: two followers per own post, but no
  // more than there are people. Three posts give 6 followers.
  const profile = ({ id, account }: { id: string; account: Account }, bloggerId: string) => {
    const { name, bio, avatarUrl } = bloggerOf(bloggerId)
    const isSelf = id === bloggerId
    // Adds up the letter codes of the id, so that a blogger's made-up numbers are the same at each
    // visit without being stored. The id 'ab' gives 97 + 98 = 195, hence 195 × 37 = 7215 followers
    // and 195 % 90 = 15 followed.
    const fame = [...bloggerId].reduce((sum, letter) => sum + letter.charCodeAt(0), 0)
    return {
      bloggerId,
      displayName: name,
      bio,
      avatarUrl: avatarUrl || null,
      tags: [],
      followersCount: isSelf
        ? Math.min(people.length, account.posts.filter((p) => p.bloggerId === id).length * 2)
        : fame * 37,
      followingCount: isSelf ? account.following.length : fame % 90,
      isFollowing: account.following.includes(bloggerId),
    }
  }
  // `viewer` is a persona id, not a user id. A post with 95 base likes that the viewer has liked
  // and favorited shows 96 likes and 10 + 1 = 11 favorites, as the base for favorites is a ninth
  // of the likes, rounded down.
  const postToWire = (viewer: string, post: Post) => ({
    postId: post.postId,
    bloggerId: post.bloggerId,
    blogger: face(post.bloggerId),
    body: { text: post.text, images: post.images },
    createdAt: post.createdAt,
    likeCount: post.likes + post.likedBy.length,
    likedByMe: post.likedBy.includes(viewer),
    favoriteCount: Math.floor(post.likes / 9) + post.favoritedBy.length,
    favoritedByMe: post.favoritedBy.includes(viewer),
    repostCount: post.reposts,
    commentCount: post.comments.length,
  })
  // `isPostAuthor` is worked out here rather than stored, by comparing the comment's writer with
  // the post's.
  const commentToWire = (post: Post, comment: Comment) => ({
    ...comment,
    blogger: face(comment.bloggerId),
    isPostAuthor: comment.bloggerId === post.bloggerId,
  })
  // Gives the newest posts older than `before`, the `createdAt` of the last post the phone has.
  // The comparison is strict, so that post isn't sent twice, but others with the very same time
  // would be passed over. `filter` makes a new array, so sorting leaves the account's own order
  // alone. A limit that is missing, 0 or not a number becomes 20.
  const page = (context: RequestContext, id: string, posts: Post[]) => {
    const before = context.req.query('before')
    const limit = Number(context.req.query('limit')) || 20
    const shown = posts
      .filter(({ createdAt }) => !before || createdAt < before)
      .sort((a, b) => b.createdAt.localeCompare(a.createdAt))
      .slice(0, limit)
    return context.json({ posts: shown.map((post) => postToWire(id, post)) })
  }
  // Looks in this persona's account alone, so the id of a post from another persona's feed ends in
  // a 404. Takes `unknown` because signal payloads arrive unchecked.
  const postIn = (account: Account, postId: unknown): Post => {
    const post = account.posts.find((each) => each.postId === postId)
    if (!post) throw new ApiFailure(404, 'post_not_found', '这条帖子已经不在了')
    return post
  }
  // Returns a new list and leaves the old one as it was, so the caller has to store the result.
  const toggled = (list: string[], id: string): string[] =>
    list.includes(id) ? list.filter((each) => each !== id) : [...list, id]

  // Reports the state change before the command goes out, so callers in timers need nothing else.
  // The type gets the app's prefix: `timeline_updated` is sent as `veridezi.timeline_updated`.
  const tell = (userId: string, type: string, payload: Record<string, unknown> = {}) => {
    backend.state.changed()
    backend.hub.command(userId, { appId: APP, commandType: `${APP}.${type}`, payload })
  }
  const others = (except: string) => people.filter(({ id }) => id !== except)

  const write = (account: Account, lines: readonly string[], count: number, about?: string) => {
    // Lines already in the feed are left out as long as enough new ones remain. With four wanted
    // and three left, the choice is made from all lines again, so repeats are possible but the
    // count is kept if the list is long enough.
    const said = new Set(account.posts.map((post) => post.text))
    const fresh = lines.filter((line) => !said.has(line))
    // Each has a time of its own, since pages are told apart by it.
    const firstAt = Date.now()
    ;(fresh.length >= count ? fresh : lines)
      .toSorted(() => Math.random() - 0.5)
      .slice(0, count)
      .forEach((line, index) => {
        // Posts written together are one millisecond apart. With equal times, a page that ends
        // between them would lose the rest, because `page` takes strictly older posts.
        const createdAt = new Date(firstAt + index).toISOString()
        account.posts.push(newPost(pick(people).id, line, { likes: 0, reposts: 0, about, createdAt }))
      })
  }
  // Returns at once and writes four posts 4.2 seconds later. `about` is stored on them as well as
  // put into their text: the topic and search routes find them by it, and the timeline leaves them
  // out because of it.
  const writeAbout = (userId: string, account: Account, about: string, type: string) =>
    backend.later(4200, () => {
      const lines = ABOUT_LINES.map((line) => line.replace('{about}', about))
      write(account, lines, 4, about)
      tell(userId, type)
    })

  // There is at most one talk per blogger. A new one starts out empty, and the conversation list
  // leaves it out until something is said.
  const talkWith = (account: Account, peerId: string): Talk => {
    const known = account.talks.find((talk) => talk.peerId === peerId)
    if (known) return known
    const talk = { dmConversationId: randomUUID(), peerId, messages: [], readAt: now() }
    account.talks.push(talk)
    return talk
  }
  const talkIn = (account: Account, id: string | undefined): Talk => {
    const talk = account.talks.find(({ dmConversationId }) => dmConversationId === id)
    if (!talk) throw new ApiFailure(404, 'dm_not_found')
    return talk
  }
  // Stores the message and reports the change but sends nothing to the phone. Use `tellMessage` as
  // well when the phone doesn't get the message in the answer to its own request. `more` can
  // replace any default, such as the kind.
  const say = (talk: Talk, from: string, to: string, body: string, more: Partial<Message> = {}): Message => {
    const message: Message = {
      dmMessageId: randomUUID(),
      senderBloggerId: from,
      recipientBloggerId: to,
      body,
      messageKind: 'text',
      createdAt: now(),
      editedAt: null,
      ...more,
    }
    talk.messages.push(message)
    backend.state.changed()
    return message
  }
  // Names and pictures are looked up on sending, so a changed profile shows on old messages too.
  const messageToWire = (talk: Talk, message: Message) => ({
    ...message,
    dmConversationId: talk.dmConversationId,
    senderDisplayName: face(message.senderBloggerId).displayName,
    senderAvatarUrl: face(message.senderBloggerId).avatarUrl,
  })
  // Takes a message that `say` has already stored; by itself it adds nothing to the talk.
  const tellMessage = (userId: string, talk: Talk, message: Message) =>
    tell(userId, 'dm_messages_created', { messages: [messageToWire(talk, message)] })

  // The parameters carry the conversation and the blogger, so that the target screen can open the
  // right talk from the notice.
  const notifyOf = (userId: string, talk: Talk, line: string) => {
    const { displayName, avatarUrl } = face(talk.peerId)
    notify(backend, userId, {
      source: APP,
      category: 'dm',
      title: displayName,
      body: line,
      imageUrl: avatarUrl || null,
      target: 'veridezi_dm',
      params: {
        conversationId: talk.dmConversationId,
        peerBloggerId: talk.peerId,
        peerDisplayName: displayName,
      },
    })
  }

  /** After a while of talking the blogger would like to stay in touch. */
  const answer = (userId: string, id: string, talk: Talk) =>
    backend.later(2600, () => {
      // Collected when the timer fires, so lines from answers given in the meantime count as said.
      // The blogger goes through `DM_LINES` in order and repeats at random once all have been
      // used.
      const said = new Set(talk.messages.map(({ body }) => body))
      const line = DM_LINES.find((each) => !said.has(each)) ?? pick(DM_LINES)
      tellMessage(userId, talk, say(talk, talk.peerId, id, line))
      // Checked again after the wait: if the talk was opened, or the user wrote something in
      // between, it no longer counts as unread and no notice is sent.
      backend.later(READ_MS, () => {
        if (isUnread(talk)) notifyOf(userId, talk, line)
      })
      // Counts what the persona has sent by the time of this answer. Three quick messages can make
      // three timers see a count of 3, and `isAsked` then stops a second invite. It also stops one
      // when the user has sent an invite already.
      const isDue = talk.messages.filter(({ senderBloggerId }) => senderBloggerId === id).length === 3
      const isAsked = talk.messages.some(({ messageKind }) => messageKind === 'wechat_invite')
      if (isDue && !isAsked) {
        const invite = { messageKind: 'wechat_invite' as const, payload: { state: 'pending' as const } }
        tellMessage(userId, talk, say(talk, talk.peerId, id, INVITE_TEXT, invite))
      }
    })
  /** Whoever writes on the feed may become a friend in the chat. */
  const befriendBlogger = (userId: string, id: string): void => {
    // A marketplace character is known by its id alone, while a blogger has no entry there, so one
    // is put together on the spot from name and bio, with fixed manner, voice and greeting.
    const blogger = BLOGGERS.find(({ key }) => key === id)
    if (!blogger) return void addMarketplaceFriend(backend, userId, id)
    const { key, name, bio } = blogger
    addMarketplaceFriend(backend, userId, id, {
      key,
      displayName: name,
      manner: 'lively',
      voice: 'qinglang',
      portrait: portraitOf(name),
      profile: { role_summary: bio, common_language: '普通话', relationship: '网友' },
      greeting: ['换到这里聊方便多了', '以后叫我就行，不用等推送'],
    })
  }
  // Works in both directions: the acknowledgement goes from whoever received the invite to whoever
  // sent it. In either case the friend is `talk.peerId`. The stored invite itself is changed, and
  // `say` reports that change along with the new message.
  const accept = (userId: string, talk: Talk, invite: Message): Message => {
    invite.payload = { state: 'accepted' }
    befriendBlogger(userId, talk.peerId)
    const ack = { messageKind: 'wechat_invite_ack' as const }
    return say(
      talk,
      invite.recipientBloggerId,
      invite.senderBloggerId,
      '你们已经是好友了，去聊天里打个招呼吧',
      ack,
    )
  }

  // Wraps a handler so that it gets the persona and its account as well; without an active persona
  // the signal fails before the handler runs. A handler that returns nothing answers with an empty
  // object.
  const signal =
    (
      handle: (input: SignalInput, me: ReturnType<typeof mine>) => Record<string, unknown> | void,
    ): SignalHandler =>
    (input) =>
      handle(input, mine(input.userId)) ?? {}

  return {
    routes(app) {
      app.get(`${ROOT}/timeline`, (context) => {
        const { id, account } = ofRequest(context)
        const isFollowing = context.req.query('feed') === 'following'
        // Posts written for a topic or search stay out of both feeds. The `following` feed is
        // narrowed down to followed bloggers, so the persona's own posts don't appear there.
        const posts = account.posts.filter(
          ({ bloggerId, about }) => !about && (!isFollowing || account.following.includes(bloggerId)),
        )
        return page(context, id, posts)
      })
      app.get(`${ROOT}/me/blogger`, (context) => {
        const me = ofRequest(context)
        return context.json({ blogger: profile(me, me.id) })
      })
      app.patch(`${ROOT}/me/profile`, async (context) => {
        const { account } = ofRequest(context)
        const { displayName, bio, avatarUrl } = await readJson(context)
        // Fields that are absent stay as they are, and longer texts are cut to 20 and 200
        // characters rather than refused. An empty avatar is stored as null, which means no
        // picture instead of the persona's own.
        if (displayName !== undefined) account.name = text(displayName).slice(0, 20)
        if (bio !== undefined) account.bio = text(bio).slice(0, 200)
        if (avatarUrl !== undefined) {
          const { userId } = context.get('session')
          account.avatarUrl = text(avatarUrl) ? ownMediaUrl(backend, userId, avatarUrl) : null
        }
        backend.state.changed()
        return context.json({ ok: true })
      })
      app.post(`${ROOT}/posts`, async (context) => {
        const { id, account } = ofRequest(context)
        const { userId } = context.get('session')
        const body = await readJson(context)
        const words = text(body.text)
        // Anything that is no list counts as no images, and entries that aren't records drop out.
        // Each address goes through `ownMediaUrl` with the user's id before it is stored in the
        // post.
        const images = (Array.isArray(body.images) ? body.images : [])
          .filter(isRecord)
          .map(({ url, mime }) => ({ url: ownMediaUrl(backend, userId, url), mime: text(mime) }))
        // Either words or an image must be there. 140 letters and nine images still pass; `length`
        // counts UTF-16 units, so many emoji count as two.
        if ((!words && !images.length) || words.length > 140 || images.length > 9) {
          throw new ApiFailure(400, 'x_post_invalid')
        }
        const post = newPost(id, words, { images, likes: 0, reposts: 0 })
        account.posts.push(post)
        // Five timers add 1 to 4 likes each, so after 26 seconds a new post has gained between 5
        // and 20. They save the change but send no command, so the phone sees the numbers the next
        // time it loads the post.
        for (const seconds of [4, 8, 13, 19, 26]) {
          backend.later(seconds * 1000, () => {
            post.likes += 1 + Math.floor(Math.random() * 4)
            backend.state.changed()
          })
        }
        tell(userId, 'timeline_updated')
        return context.json({ post: postToWire(id, post) })
      })
      app.get(`${ROOT}/posts/:id`, (context) => {
        const { id, account } = ofRequest(context)
        return context.json({ post: postToWire(id, postIn(account, context.req.param('id'))) })
      })
      app.delete(`${ROOT}/posts/:id`, (context) => {
        const { id, account } = ofRequest(context)
        const post = postIn(account, context.req.param('id'))
        // Bloggers' posts are in the same account and are found by `postIn`, so this check is what
        // keeps the persona to its own.
        if (post.bloggerId !== id) throw new ApiFailure(403, 'forbidden')
        account.posts.splice(account.posts.indexOf(post), 1)
        backend.state.changed()
        return context.json({ ok: true })
      })
      app.post(`${ROOT}/posts/:id/like`, (context) => {
        const { id, account } = ofRequest(context)
        const post = postIn(account, context.req.param('id'))
        post.likedBy = toggled(post.likedBy, id)
        backend.state.changed()
        // Read back after the change through `postToWire`, so that the count is put together just
        // as in the feed.
        const { likedByMe, likeCount } = postToWire(id, post)
        return context.json({ liked: likedByMe, likeCount })
      })
      app.post(`${ROOT}/posts/:id/favorite`, (context) => {
        const { id, account } = ofRequest(context)
        const post = postIn(account, context.req.param('id'))
        post.favoritedBy = toggled(post.favoritedBy, id)
        backend.state.changed()
        const { favoritedByMe, favoriteCount } = postToWire(id, post)
        return context.json({ favorited: favoritedByMe, favoriteCount })
      })
      app.get(`${ROOT}/posts/:id/comments`, (context) => {
        const post = postIn(ofRequest(context).account, context.req.param('id'))
        // Sends the latest 100, oldest first. The post's `commentCount` still counts all of them.
        return context.json({ comments: post.comments.slice(-100).map((each) => commentToWire(post, each)) })
      })
      app.post(`${ROOT}/posts/:id/comments`, async (context) => {
        const { id, account } = ofRequest(context)
        const post = postIn(account, context.req.param('id'))
        const { body, parentCommentId } = await readJson(context)
        if (!text(body)) throw new ApiFailure(400, 'comment_required', '说点什么吧')
        const comment = {
          commentId: randomUUID(),
          parentCommentId: text(parentCommentId) || null,
          bloggerId: id,
          body: text(body),
          createdAt: now(),
        }
        post.comments.push(comment)
        backend.state.changed()
        return context.json({ comment: commentToWire(post, comment), commentCount: post.comments.length })
      })
      app.get(`${ROOT}/trending`, (context) => context.json({ topics: ofRequest(context).account.topics }))
      app.get(`${ROOT}/topics/:id/posts`, (context) => {
        const { id, account } = ofRequest(context)
        const topic = account.topics.find(({ topicId }) => topicId === context.req.param('id'))
        // An unknown topic gives an empty page, not an error. Posts are matched by label, so when
        // trending draws the same label again under a new id, the earlier posts belong to it once
        // more.
        return page(
          context,
          id,
          account.posts.filter(({ about }) => topic && about === topic.label),
        )
      })
      app.get(`${ROOT}/search/sessions/:id/posts`, (context) => {
        const { id, account } = ofRequest(context)
        const query = account.searches[context.req.param('id')]
        // Finds the posts written for this search and any other post of the account with the query
        // in its text. The match is case-sensitive. An unknown session has no query and finds
        // nothing.
        const finds = ({ about, text: words }: Post) => query && (about === query || words.includes(query))
        return page(context, id, account.posts.filter(finds))
      })
      app.get(`${ROOT}/bloggers/:id`, (context) => {
        const bloggerId = context.req.param('id')
        const me = ofRequest(context)
        // Needed because `bloggerOf` accepts any id and would make an empty profile out of an
        // unknown one.
        if (bloggerId !== me.id && !people.some(({ id }) => id === bloggerId)) {
          throw new ApiFailure(404, 'blogger_not_found')
        }
        return context.json({ blogger: profile(me, bloggerId) })
      })
      app.get(`${ROOT}/bloggers/:id/posts`, (context) => {
        const { id, account } = ofRequest(context)
        return page(
          context,
          id,
          account.posts.filter(({ bloggerId }) => bloggerId === context.req.param('id')),
        )
      })
      app.post(`${ROOT}/follows`, async (context) => {
        const { account } = ofRequest(context)
        const bloggerId = text((await readJson(context)).bloggerId)
        // The set keeps each id once, so following somebody twice changes nothing.
        account.following = [...new Set([...account.following, bloggerId])]
        backend.state.changed()
        return context.json({ ok: true })
      })
      app.delete(`${ROOT}/follows/:id`, (context) => {
        const { account } = ofRequest(context)
        account.following = account.following.filter((id) => id !== context.req.param('id'))
        backend.state.changed()
        return context.json({ ok: true })
      })

      const dm = `${ROOT}/dm`
      app.get(`${dm}/conversations`, (context) => {
        const { id, account } = ofRequest(context)
        const peer = context.req.query('peerBloggerId')
        // Talks without messages are left out first, which is why `at(-1)!` below always finds
        // one. `map` makes a new array, so sorting by latest message doesn't reorder the stored
        // talks.
        const conversations = account.talks
          .filter(({ peerId, messages }) => messages.length && (!peer || peerId === peer))
          .map((talk) => {
            const last = talk.messages.at(-1)!
            return {
              dmConversationId: talk.dmConversationId,
              peerBloggerId: talk.peerId,
              peerDisplayName: face(talk.peerId).displayName,
              peerAvatarUrl: face(talk.peerId).avatarUrl,
              updatedAt: last.createdAt,
              lastMessageBody: last.body,
              lastMessageSender: last.senderBloggerId,
              lastMessageAt: last.createdAt,
              hasUnread: isUnread(talk),
            }
          })
          .sort((a, b) => b.updatedAt.localeCompare(a.updatedAt))
          .slice(0, Number(context.req.query('limit')) || 30)
        return context.json({ conversations, meBloggerId: id })
      })
      app.get(`${dm}/conversations/:id/messages`, (context) => {
        const { id, account } = ofRequest(context)
        const talk = talkIn(account, context.req.param('id'))
        // Takes the latest messages, still oldest first. The fallback also covers a limit of 0,
        // for which `slice(-0)` would return the whole talk.
        const messages = talk.messages.slice(-(Number(context.req.query('limit')) || 50))
        return context.json({ messages: messages.map((each) => messageToWire(talk, each)), meBloggerId: id })
      })
      app.post(`${dm}/conversations/:id/read`, (context) => {
        // The reading time is set first, because the summary counts unread talks from it.
        talkIn(ofRequest(context).account, context.req.param('id')).readAt = now()
        announceSummary(backend, context.get('session').userId)
        backend.state.changed()
        return context.json({ ok: true })
      })
      app.post(`${dm}/conversations/:id/wechat-invite`, (context) => {
        const { id, account } = ofRequest(context)
        const { userId } = context.get('session')
        const talk = talkIn(account, context.req.param('id'))
        const invite = { messageKind: 'wechat_invite' as const, payload: { state: 'pending' as const } }
        const message = say(talk, id, talk.peerId, '想和你加个好友', invite)
        // The blogger accepts by itself after 3.2 seconds. The answer to this request goes out
        // earlier and still shows the invite as pending; the command sent later carries the
        // acknowledgement.
        backend.later(3200, () => tellMessage(userId, talk, accept(userId, talk, message)))
        return context.json({ message: messageToWire(talk, message) })
      })
      app.post(`${dm}/messages`, async (context) => {
        const { id, account } = ofRequest(context)
        const body = await readJson(context)
        const peerId = text(body.peerBloggerId)
        // A talk can be started with the fixed people alone, so neither the persona itself nor
        // another persona gets through. The check comes before `talkWith`, which would make a talk
        // for any id.
        if (!people.some((each) => each.id === peerId)) throw new ApiFailure(404, 'blogger_not_found')
        const talk = talkWith(account, peerId)
        const message = say(talk, id, peerId, text(body.body))
        // Just sets the timer: the response below holds the user's own message, and the blogger's
        // answer arrives later as a command.
        answer(context.get('session').userId, id, talk)
        return context.json({ message: messageToWire(talk, message) })
      })
      // Finds a message in any talk of the current persona, whoever sent it. The callers have to
      // check the side themselves: changing and deleting need the sender, accepting needs the
      // recipient.
      const ownMessage = (context: RequestContext) => {
        const { id, account } = ofRequest(context)
        for (const talk of account.talks) {
          const message = talk.messages.find(({ dmMessageId }) => dmMessageId === context.req.param('id'))
          if (message) return { id, talk, message }
        }
        throw new ApiFailure(404, 'dm_message_not_found')
      }
      app.patch(`${dm}/messages/:id`, async (context) => {
        const { id, message } = ownMessage(context)
        if (message.senderBloggerId !== id) throw new ApiFailure(403, 'forbidden')
        Object.assign(message, { body: text((await readJson(context)).body), editedAt: now() })
        backend.state.changed()
        return context.json({ ok: true })
      })
      app.delete(`${dm}/messages/:id`, (context) => {
        const { id, talk, message } = ownMessage(context)
        if (message.senderBloggerId !== id) throw new ApiFailure(403, 'forbidden')
        talk.messages.splice(talk.messages.indexOf(message), 1)
        backend.state.changed()
        return context.json({ ok: true })
      })
      app.post(`${dm}/messages/:id/accept`, (context) => {
        const { id, talk, message } = ownMessage(context)
        // A plain text has no payload and an accepted invite is no longer pending, so both give
        // 409, as does trying to accept one's own invite. A second tap therefore adds no second
        // friend or acknowledgement.
        if (message.recipientBloggerId !== id || message.payload?.state !== 'pending') {
          throw new ApiFailure(409, 'invite_not_pending')
        }
        const ack = accept(context.get('session').userId, talk, message)
        // The invite is sent along because its state has changed, so the phone can update it and
        // show the acknowledgement from this one answer.
        return context.json({ message: messageToWire(talk, message), ack: messageToWire(talk, ack) })
      })
    },
    signals: {
      'x.post_generate': signal(({ userId, payload }, { account }) => {
        const isFollowing = payload.targetScope === 'following'
        // Refused right away, since an error could not reach the phone from the timer and `pick`
        // needs at least one name.
        if (isFollowing && !account.following.length) throw new ApiFailure(400, 'no_followed_bloggers')
        backend.later(4200, () => {
          // `write` adds to the end and picks among all people. Everything from this index on is
          // therefore new, and for the `following` feed those posts alone get a followed blogger
          // as their writer.
          const from = account.posts.length
          write(account, POST_LINES, 4)
          if (isFollowing) {
            for (const post of account.posts.slice(from)) post.bloggerId = pick(account.following)
          }
          tell(userId, 'timeline_updated')
        })
      }),
      'x.trending_generate': signal(({ userId }, { account }) => {
        backend.later(4200, () => {
          // `toSorted` leaves the shared `TOPICS` in order. The old topics are replaced as a
          // whole, so ids the phone still holds find nothing from then on.
          account.topics = TOPICS.toSorted(() => Math.random() - 0.5)
            .slice(0, 8)
            .map((label) => ({ topicId: randomUUID(), label }))
          tell(userId, 'trending_updated')
        })
      }),
      'x.search': signal(({ userId, payload }, { account }) => {
        const query = text(payload.query).slice(0, 60)
        if (!query) throw new ApiFailure(400, 'query_required')
        const searchId = randomUUID()
        // The id goes back at once, so the phone can already ask for the session's posts. Until
        // the timer has written new ones, it gets older posts that contain the query.
        account.searches[searchId] = query
        writeAbout(userId, account, query, 'search_feed_updated')
        return { searchId }
      }),
      'x.topic_posts': signal(({ userId, payload }, { account }) => {
        const topic = account.topics.find(({ topicId }) => topicId === payload.topicId)
        // For a topic that has been replaced, nothing is written and no command follows; the
        // signal still answers with an empty object.
        if (topic) writeAbout(userId, account, topic.label, 'trending_detail_updated')
      }),
      'x.comment_generate': signal(({ userId, payload }, { id, account }) => {
        // Looked up before the wait, so a missing post is reported to the caller at once. The
        // timer then works on this same object.
        const post = postIn(account, payload.postId)
        const isAnswer = payload.trigger === 'reply' || payload.trigger === 'after_user'
        const anchor = text(payload.userAnchorCommentId) || null
        backend.later(3600, () => {
          // Collected inside the timer, so comments added while waiting count too. Unlike in
          // `write`, used lines never come back: once all have been said below this post, no
          // comment is added.
          const said = new Set(post.comments.map(({ body }) => body))
          const lines = (isAnswer ? REPLY_LINES : COMMENT_LINES).filter((line) => !said.has(line))
          const writers = others(post.bloggerId).toSorted(() => Math.random() - 0.5)
          // Answers are two and hang below the anchor comment; otherwise there are up to four,
          // below none. The first answer comes from the post's author, unless that is the user's
          // persona. The rest go to `writers`, which leaves the author out, so nobody speaks twice
          // in one round. The index adds a millisecond each, which keeps their times apart.
          lines
            .toSorted(() => Math.random() - 0.5)
            .slice(0, isAnswer ? 2 : 4)
            .forEach((body, index) =>
              post.comments.push({
                commentId: randomUUID(),
                parentCommentId: isAnswer ? anchor : null,
                bloggerId: isAnswer && !index && post.bloggerId !== id ? post.bloggerId : writers[index]!.id,
                body,
                createdAt: new Date(Date.now() + index).toISOString(),
              }),
            )
          // Sent even when no line was left to add, so the phone can stop waiting for comments on
          // this post.
          tell(userId, 'comments_updated', { postId: post.postId })
        })
      }),
    },
  }
}
