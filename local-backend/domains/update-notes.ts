/*
 * Keeps the release notes and works out how many of them each user has yet to read. The unread
 * count is never stored: it follows from the publishing times and the user's last reading time, so
 * a new note raises it for everyone with an account. The list is public, while marking it as read
 * needs a session.
 */
import { randomUUID } from 'node:crypto'
import { findUser } from '../accounts/users'
import type { CreateDomain } from '../context'
import { announceSummary, onBadgesAsked } from '../engagement/summary'
import { readJson, text, type RequestContext } from '../http'

interface UpdateNote {
  id: string
  title: string
  body: string
  publishedAt: string
}

const FIRST_NOTES: readonly UpdateNote[] = [
  {
    id: 'note-1-11-0',
    title: '设置换了新样子',
    body: '- 显示模式里可以选**繁体中文**\n- Dock 里放什么，由你决定\n- 紧急联系人可以随时修改',
    publishedAt: '2026-03-02T02:00:00.000Z',
  },
  {
    id: 'note-1-10-8',
    title: '聊天更顺手',
    body: '- 长按消息可以引用和收藏\n- 照片可以换一种画风再看',
    publishedAt: '2026-01-12T02:00:00.000Z',
  },
]

/** What is new in the app, newest first, and when each user last read it. */
export const updateNotes: CreateDomain = (backend) => {
  // The list is copied because new notes are put into it in place, which must not touch
  // `FIRST_NOTES`.
  const state = backend.state.slice('updateNotes', () => ({
    notes: [...FIRST_NOTES],
    readAt: {} as Record<string, string>,
  }))
  /** To a new user nothing is news. */
  const unreadOf = (userId: string): number => {
    // Without a reading time, the day the account was made counts. ISO times in UTC sort as plain
    // text, so `>` compares them correctly. An unknown user has 0 unread.
    const since = state.readAt[userId] ?? findUser(backend, ({ id }) => id === userId)?.createdAt
    return since ? state.notes.filter(({ publishedAt }) => publishedAt > since).length : 0
  }
  onBadgesAsked(backend, (userId) => ({ 'settings.update-notes': unreadOf(userId) }))

  return {
    open: ['/v1/product-update-notes'],
    routes(app) {
      app.get('/v1/product-update-notes', (context) => {
        // A limit that is missing, 0 or not a number gives all notes.
        const limit = Number(context.req.query('limit')) || state.notes.length
        const items = state.notes.slice(0, limit).map(({ id, title, body }) => ({ id, title, body }))
        return context.json({ displayVersion: '1.11.0', items })
      })
      app.post('/v1/product-update-notes/me/read', (context: RequestContext) => {
        const { userId } = context.get('session')
        state.readAt[userId] = new Date().toISOString()
        backend.state.changed()
        // Comes after the new reading time is stored, because the badge is counted from it.
        announceSummary(backend, userId)
        return context.json({ ok: true })
      })
    },
    control(app) {
      app.post('/update-notes', async (context) => {
        const { title, body } = await readJson(context)
        const publishedAt = new Date().toISOString()
        // Goes to the front, since the public route cuts its page from the start of the list.
        state.notes.unshift({ id: randomUUID(), title: text(title), body: text(body), publishedAt })
        backend.state.changed()
        return context.json({})
      })
    },
  }
}
