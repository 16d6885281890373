/*
 * Describes pictures in words through jobs that run on timers. A request stores a job and is
 * answered at once while it is pending; begin then schedules the running step and finish, and
 * change records each step and pushes it to the user. Clients follow a job through these pushes or
 * by asking for it by id. The wording rests on nothing but a picture's width and height.
 */
import { randomUUID } from 'node:crypto'
import fs from 'node:fs'
import { pictureSize } from '../art/picture-size'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text } from '../http'
import { onPeopleGone } from './characters'
import { fileOf, ownMediaKey } from './media'

const MOST_PICTURES = 9
const WAITING_MS = 700
/**
 * Milliseconds spent in 'running': three pictures take 1300 + 3 * 250 = 2050.
 */
const LOOKING_MS = { first: 1300, each: 250 }

interface SummaryJob {
  id: string
  userId: string
  requestId: string
  mode: 'single' | 'stitch'
  objectKeys: string[]
  status: 'pending' | 'running' | 'succeeded' | 'failed'
  text: string
  errorCode: string | null
  errorMessage: string | null
  attemptCount: number
  startedAt: string | null
  createdAt: string
  updatedAt: string
}

/** Puts pictures into words: characters read what they can't see. */
export const imageSummaries: CreateDomain = (backend) => {
  const state = backend.state.slice('imageSummaries', () => ({ jobs: {} as Record<string, SummaryJob> }))

  // Steps after creation go through here, so the stored job, its updatedAt and the pushed status
  // stay in line. Creating a job pushes nothing, as the response already carries it.
  function change(job: SummaryJob, changes: Partial<SummaryJob>): void {
    Object.assign(job, changes, { updatedAt: new Date().toISOString() })
    backend.state.changed()
    const { id: jobId, requestId, status } = job
    backend.hub.push(job.userId, { type: 'media.image_summary_job.updated', jobId, requestId, status })
  }

  function begin(job: SummaryJob): void {
    backend.later(WAITING_MS, () => {
      change(job, { status: 'running', startedAt: new Date().toISOString() })
      backend.later(LOOKING_MS.first + LOOKING_MS.each * job.objectKeys.length, () => finish(job))
    })
  }

  function finish(job: SummaryJob): void {
    // The owner may have been removed during the wait, and the job with them; there is then
    // nothing left to finish.
    if (!state.jobs[job.id]) return
    const pictures = job.objectKeys.map((key) => describePicture(backend, key))
    // One unreadable picture fails the whole job, even if the others could be described.
    if (pictures.includes(null)) {
      return change(job, { status: 'failed', errorCode: 'image_unreadable', errorMessage: '图片无法读取' })
    }
    // Several pictures are numbered and joined, such as 2张照片：一张照片、一张方形的照片; a single one stands
    // alone. There is at least one, as the route refuses empty lists.
    const words = pictures.length > 1 ? `${pictures.length}张照片：${pictures.join('、')}` : pictures[0]!
    change(job, { status: 'succeeded', text: words })
  }

  // A server that stopped while somebody waited.
  for (const job of Object.values(state.jobs)) {
    // Starts over with the full wait, without counting another attempt.
    if (job.status === 'pending' || job.status === 'running') begin(job)
  }
  onPeopleGone(backend, (userId) => {
    for (const job of Object.values(state.jobs)) if (job.userId === userId) delete state.jobs[job.id]
  })

  return {
    routes(app) {
      app.post('/v1/media/image-summary-jobs', async (context) => {
        const { userId } = context.get('session')
        const { objectKeys, requestId: given } = await readJson(context)
        const requestId = text(given)
        const keys = Array.isArray(objectKeys) ? objectKeys : []
        if (!requestId || !keys.length || keys.length > MOST_PICTURES) {
          throw new ApiFailure(400, 'image_summary_request_invalid')
        }
        // Request ids are compared within one user, so two users may send the same one.
        const known = Object.values(state.jobs).find(
          (job) => job.userId === userId && job.requestId === requestId,
        )
        // Unless the job failed, a repeated request gets it as it stands, and the object keys sent
        // this time are ignored.
        if (known && known.status !== 'failed') return context.json(toWire(known))
        const now = new Date().toISOString()
        // A retry after a failure reuses the id and creation time and replaces the old entry;
        // pictures, text and errors start afresh.
        const job: SummaryJob = {
          id: known?.id ?? randomUUID(),
          userId,
          requestId,
          mode: keys.length > 1 ? 'stitch' : 'single',
          objectKeys: keys.map((key) => ownMediaKey(backend, userId, key)),
          status: 'pending',
          text: '',
          errorCode: null,
          errorMessage: null,
          attemptCount: (known?.attemptCount ?? 0) + 1,
          startedAt: null,
          createdAt: known?.createdAt ?? now,
          updatedAt: now,
        }
        state.jobs[job.id] = job
        backend.state.changed()
        begin(job)
        return context.json(toWire(job))
      })

      app.get('/v1/media/image-summary-jobs/:id', (context) => {
        const job = state.jobs[context.req.param('id')]
        // An unknown id gives undefined here, which differs from the user's id, so it gets the
        // same 404 as somebody else's job.
        if (job?.userId !== context.get('session').userId) throw new ApiFailure(404, 'not_found')
        return context.json(toWire(job))
      })
    },
  }
}

const toWire = ({ userId: _owner, ...job }: SummaryJob) => job

/** What can be told without eyes. */
export function describePicture(backend: Backend, key: string): string | null {
  try {
    const size = pictureSize(fs.readFileSync(fileOf(backend, key)))
    // The file could be read but its size couldn't be told, which still counts as a photo and not
    // as a failure.
    if (!size) return '一张照片'
    const { width, height } = size
    // A side must be more than a tenth longer to count: 800 by 600 is landscape since 800 > 660,
    // while 1000 by 950 is called square since 1000 < 1045.
    if (width > height * 1.1) return '一张横着拍的照片'
    return height > width * 1.1 ? '一张竖着拍的照片' : '一张方形的照片'
  } catch {
    // A null tells finish that the picture couldn't be read.
    return null
  }
}
