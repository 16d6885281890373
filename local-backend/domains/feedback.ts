/*
 * Takes in users' feedback, answers it and tracks which answers have been read. An item starts as
 * pending and gets a reply from a delayed timer or from the control route; both go through the
 * same function, which stores the reply and sends a notice. Unread replies feed the badge count
 * until the user marks them read. Items are kept newest first, and the paging and the control
 * route rely on that.
 */
import { randomUUID } from 'node:crypto'
import type { CreateDomain } from '../context'
import { notify } from '../engagement/notify'
import { announceSummary, onBadgesAsked } from '../engagement/summary'
import { ApiFailure, isRecord, readJson, text } from '../http'
import { onPeopleGone } from './characters'
import { mediaUrl, onMediaUseAsked, ownMediaKey } from './media'

interface Feedback {
  id: string
  userId: string
  status: 'pending' | 'replied' | 'closed'
  createdAt: string
  content: string
  imageKeys: string[]
  clientPlatform: string
  developerReply: string
  isReplyRead: boolean
}

const REPLY_AFTER_MS = 20_000
const REMINDER = '欢迎大家许愿和反馈问题，每一条都将在24小时内回复，让我们一起打造这个家吧～'

/** What users write to the support staff, and the replies. */
export const feedback: CreateDomain = (backend) => {
  // The list is replaced when a user goes, so it must be read through this object each time and
  // not held in a variable.
  const state = backend.state.slice('feedback', () => ({
    config: { enabled: true, reminderText: REMINDER },
    items: [] as Feedback[],
  }))
  const itemsOf = (userId: string) => state.items.filter((item) => item.userId === userId)
  // A pending item isn't marked read either, but its empty reply keeps it out of the count.
  const unreadOf = (userId: string) =>
    itemsOf(userId).filter(({ developerReply, isReplyRead }) => developerReply && !isReplyRead)

  function reply(item: Feedback, developerReply: string): void {
    // A second reply overwrites the first and makes the item unread again.
    Object.assign(item, { status: 'replied', developerReply, isReplyRead: false })
    backend.state.changed()
    notify(backend, item.userId, {
      source: 'settings',
      category: 'feedback',
      title: '小客服回复了你',
      body: developerReply,
      target: 'settings_feedback',
      params: { initialTab: 'list', feedbackId: item.id },
    })
  }

  onBadgesAsked(backend, (userId) => ({ 'settings.feedback': unreadOf(userId).length }))
  // Tells the media domain whether any feedback, whoever wrote it, still refers to this key.
  onMediaUseAsked(backend, (key) => state.items.some(({ imageKeys }) => imageKeys.includes(key)))
  onPeopleGone(backend, (userId) => {
    state.items = state.items.filter((item) => item.userId !== userId)
    backend.state.changed()
  })

  return {
    open: ['/v1/feedbacks/page-config'],
    routes(app) {
      app.get('/v1/feedbacks/page-config', (context) => context.json({ config: state.config }))
      app.post('/v1/feedbacks/precheck', async (context) => {
        const content = text((await readJson(context)).content)
        // Equal text counts only while the earlier item is pending; once answered, the same words
        // may come again without a question.
        const isWaiting = itemsOf(context.get('session').userId).some(
          (item) => item.status === 'pending' && item.content === content,
        )
        // This is advice for the client: the route that stores feedback accepts repetitions.
        if (!isWaiting) return context.json({ hit: false })
        const body = '同样的内容已经在等待回复了，还要再提交一次吗？'
        return context.json({ hit: true, dialog: { title: '已经提交过', body } })
      })
      app.post('/v1/feedbacks', async (context) => {
        const { userId } = context.get('session')
        const body = await readJson(context)
        const content = text(body.content)
        // From 3 to 500 inclusive, counted in UTF-16 units, so many emoji count as two or more.
        if (content.length < 3 || content.length > 500) throw new ApiFailure(400, 'feedback_content_invalid')
        const images = Array.isArray(body.images) ? body.images : []
        if (images.length > 3) throw new ApiFailure(400, 'feedback_too_many_images')
        // Built completely before it is stored, so an image key that is refused with an error
        // leaves no half-made item.
        const item: Feedback = {
          id: randomUUID(),
          userId,
          status: 'pending',
          createdAt: new Date().toISOString(),
          content,
          imageKeys: images.map((image) => ownMediaKey(backend, userId, isRecord(image) && image.objectKey)),
          clientPlatform: text(body.clientPlatform),
          developerReply: '',
          isReplyRead: false,
        }
        // Added at the front, which is what keeps the newest first.
        state.items.unshift(item)
        backend.state.changed()
        backend.later(REPLY_AFTER_MS, () => {
          // Checked again when the timer fires: if the control route replied after 5 seconds, the
          // status is no longer pending at 20 and nothing is sent. The second check covers a user
          // who has gone meanwhile.
          if (item.status === 'pending' && state.items.includes(item))
            reply(item, `谢谢你告诉我们“${item.content.slice(0, 20)}”，已经记下来了，有进展会在这里回复你。`)
        })
        return context.json({ id: item.id }, 201)
      })
      app.get('/v1/feedbacks/me', (context) => {
        // A missing, unreadable or negative offset starts at 0.
        const offset = Math.max(0, Number(context.req.query('offset')) || 0)
        const limit = Math.min(50, Math.max(1, Number(context.req.query('limit')) || 20))
        const all = itemsOf(context.get('session').userId)
        const items = all
          .slice(offset, offset + limit)
          .map(({ id, status, createdAt, content, imageKeys, developerReply }) => {
            // Keys are stored and links are made on reading, based on the address of the request.
            const images = imageKeys.map((objectKey) => ({
              objectKey,
              url: new URL(mediaUrl(objectKey), context.req.url).href,
            }))
            return { id, status, createdAt, content, images, developerReply }
          })
        // With 45 items and a limit of 20 the offsets run 0, 20, 40 and then null, as 60 isn't
        // below 45.
        return context.json({ items, nextOffset: offset + limit < all.length ? offset + limit : null })
      })
      app.post('/v1/feedbacks/me/replies/read', (context) => {
        const { userId } = context.get('session')
        // The filter returns the stored items themselves, so setting the flag here changes the
        // state.
        for (const item of unreadOf(userId)) item.isReplyRead = true
        backend.state.changed()
        announceSummary(backend, userId)
        return context.json({ ok: true })
      })
    },
    control(app) {
      /** Answers the user's newest feedback as the staff would. */
      app.post('/feedback-reply', async (context) => {
        const body = await readJson(context)
        // Takes the newest item whatever its status, so one already answered can be answered anew.
        const [item] = itemsOf(text(body.userId))
        if (!item) throw new ApiFailure(404, 'feedback_not_found')
        reply(item, text(body.reply))
        return context.json({})
      })
    },
  }
}
