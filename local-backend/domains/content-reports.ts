/*
 * Stores reports of up to 300 characters, each with an optional picture of the reporter's own. The
 * hooks tie the reports to the rest of the backend: a picture counts as used while a report names
 * it, and a person's reports go when the person does.
 */
import { randomUUID } from 'node:crypto'
import type { CreateDomain } from '../context'
import { ApiFailure, isRecord, readJson, text } from '../http'
import { onPeopleGone } from './characters'
import { onMediaUseAsked, ownMediaKey } from './media'

interface ContentReport {
  id: string
  userId: string
  createdAt: string
  content: string
  imageKey: string | null
}

/** What users report to the operator. */
export const contentReports: CreateDomain = (backend) => {
  const state = backend.state.slice('contentReports', () => ({ items: [] as ContentReport[] }))
  onMediaUseAsked(backend, (key) => state.items.some(({ imageKey }) => imageKey === key))
  onPeopleGone(backend, (userId) => {
    state.items = state.items.filter((item) => item.userId !== userId)
    backend.state.changed()
  })
  return {
    routes(app) {
      app.post('/v1/content-reports', async (context) => {
        const { userId } = context.get('session')
        const body = await readJson(context)
        const content = text(body.content)
        // Length is counted in UTF-16 units, so 300 pass and 301 are refused.
        if (!content || content.length > 300) throw new ApiFailure(400, 'content_report_invalid')
        // Runs before the push, so a refused picture leaves no report behind. An image that is no
        // object counts as none.
        const imageKey = isRecord(body.image) ? ownMediaKey(backend, userId, body.image.objectKey) : null
        const id = randomUUID()
        state.items.push({ id, userId, createdAt: new Date().toISOString(), content, imageKey })
        backend.state.changed()
        return context.json({ id }, 201)
      })
    },
  }
}
