import { randomUUID } from 'node:crypto'
import { drawThroughLens, portraitOf, type LensEffect } from '../art/lenses'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { LENS_TRAITS, OFFICIAL_LENSES } from '../people/lenses'
import { onPeopleGone } from './characters'
import { lensEffect, officialLenses, userLenses } from './image-lenses'
import { mediaUrl, onMediaUseAsked, ownMediaKey, readMedia, storeMedia } from './media'

interface JobRecord {
  id: string
  ownerUserId: string
  lensName: string
  effect: LensEffect
  appearanceText: string
  createdAt: string
  /** Milliseconds since 1970; the portrait is drawn by whoever asks for it after that. */
  readyAt: number
  resultObjectKey: string | null
  seen: boolean
}

interface Portraits {
  jobs: JobRecord[]
  /** Whether the user has the portrait page open, and the number of the message that said so. */
  presence: Record<string, { open: boolean; seq: number }>
}

const DRAWING_MS = 8000
const APPEARANCE_MAX = 2500

const portraitsIn = (backend: Backend): Portraits =>
  backend.state.slice<Portraits>('writerPortraits', () => ({ jobs: [], presence: {} }))

function finishIfReady(backend: Backend, job: JobRecord): void {
  if (job.resultObjectKey || Date.now() < job.readyAt) return
  const drawing = drawThroughLens(portraitOf(job.appearanceText), job.effect)
  job.resultObjectKey = storeMedia(backend, job.ownerUserId, new TextEncoder().encode(drawing))
  backend.state.changed()
}

function toWire(backend: Backend, context: RequestContext, job: JobRecord) {
  finishIfReady(backend, job)
  const { id, lensName, appearanceText, createdAt, resultObjectKey } = job
  const resultUrl = resultObjectKey ? new URL(mediaUrl(resultObjectKey), context.req.url).href : ''
  return {
    id,
    status: resultObjectKey ? 'succeeded' : 'processing',
    lensName,
    appearanceText,
    createdAt,
    resultUrl,
    resultObjectKey: resultObjectKey ?? '',
    errorCode: '',
  }
}

/** Portraits drawn from a written appearance. */
export const writerPortraits: CreateDomain = (backend) => {
  onMediaUseAsked(backend, (key) => portraitsIn(backend).jobs.some((job) => job.resultObjectKey === key))
  onPeopleGone(backend, (userId) => {
    const portraits = portraitsIn(backend)
    portraits.jobs = portraits.jobs.filter(({ ownerUserId }) => ownerUserId !== userId)
    delete portraits.presence[userId]
  })
  const jobsOf = (context: RequestContext) =>
    portraitsIn(backend).jobs.filter(({ ownerUserId }) => ownerUserId === context.get('session').userId)
  const jobOf = (context: RequestContext) => {
    const job = jobsOf(context).find(({ id }) => id === context.req.param('id'))
    if (!job) throw new ApiFailure(404, 'writer_portrait_job_not_found')
    return job
  }
  const lensFor = (context: RequestContext, body: Record<string, unknown>) => {
    const lenses = body.lensKind === 'user' ? userLenses(backend, context) : OFFICIAL_LENSES
    const lens = lenses.find(({ id }) => id === body.lensId)
    if (!lens) throw new ApiFailure(400, 'invalid_image_lens')
    return { lensName: lens.displayName, effect: lensEffect(lens.id) }
  }

  return {
    routes(app) {
      const base = '/v1/writer-portrait'
      app.get(`${base}/lenses`, (context) =>
        context.json({
          lenses: officialLenses(context),
          userLenses: userLenses(backend, context),
          traits: LENS_TRAITS,
        }),
      )
      app.get(`${base}/jobs`, (context) =>
        context.json({ jobs: jobsOf(context).map((job) => toWire(backend, context, job)) }),
      )
      app.post(`${base}/jobs`, async (context) => {
        const body = await readJson(context)
        const appearanceText = text(body.appearance)
        if (!appearanceText) throw new ApiFailure(400, 'appearance_required')
        if (appearanceText.length > APPEARANCE_MAX) throw new ApiFailure(400, 'appearance_too_long')
        const job: JobRecord = {
          id: randomUUID(),
          ownerUserId: context.get('session').userId,
          ...lensFor(context, body),
          appearanceText,
          createdAt: new Date().toISOString(),
          readyAt: Date.now() + (backend.settings.instant ? 0 : DRAWING_MS),
          resultObjectKey: null,
          seen: false,
        }
        portraitsIn(backend).jobs.push(job)
        backend.state.changed()
        return context.json({ job: toWire(backend, context, job) })
      })
      app.get(`${base}/jobs/:id`, (context) =>
        context.json({ job: toWire(backend, context, jobOf(context)) }),
      )
      app.post(`${base}/jobs/:id/seen`, (context) => {
        jobOf(context).seen = true
        backend.state.changed()
        return context.body(null, 204)
      })
      app.post(`${base}/presence`, async (context) => {
        const { userId } = context.get('session')
        const { open, seq } = await readJson(context)
        const { presence } = portraitsIn(backend)
        const last = presence[userId]?.seq ?? -1
        const applied = Number(seq) > last
        if (applied) presence[userId] = { open: open === true, seq: Number(seq) }
        backend.state.changed()
        return context.json({ applied, seq: Math.max(last, Number(seq)) })
      })
      app.post(`${base}/photos`, async (context) => {
        const { userId } = context.get('session')
        return readMedia(backend, ownMediaKey(backend, userId, (await readJson(context)).objectKey))
      })
    },
  }
}
