/*
 * Turns a written appearance into a drawn portrait, as a job that is paid for with batteries. A
 * POST checks the request, takes the payment, stores the job and hands it to draw, which calls
 * finish at once or after a delay. finish stores the picture, or fails the job and releases the
 * payment, and sends a notice unless the portrait page is open. Clients follow a job through
 * toWire, while jobs, page presence and planned failures share one state slice.
 */
import { randomUUID } from 'node:crypto'
import { throughLens, type LensEffect } from '../art/lenses'
import { drawPersonPhoto } from '../art/person-photo/person-photo'
import { releaseBatteries, spendBatteries } from '../battery/assets'
import type { Backend, CreateDomain } from '../context'
import { notify } from '../engagement/notify'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { LENS_TRAITS, OFFICIAL_LENSES } from '../people/lenses'
import { looksFromText } from '../people/photo-of'
import { onPeopleGone } from './characters'
import { lensEffect, officialLenses, userLenses } from './image-lenses'
import { mediaUrl, onMediaUseAsked, ownMediaKey, readMedia, storeMedia } from './media'

/**
 * A job is still in progress while it has neither a resultObjectKey nor hasFailed; finish sets one
 * of the two. The lens name and effect are held here, so finishing needs no lookup of the lens.
 */
interface JobRecord {
  id: string
  ownerUserId: string
  lensName: string
  effect: LensEffect
  appearanceText: string
  createdAt: string
  resultObjectKey: string | null
  hasFailed?: boolean
  seen: boolean
  /** What was paid for it. */
  paymentId?: string
}

interface Portraits {
  jobs: JobRecord[]
  /** Whether the user has the portrait page open, and the number of the message that said so. */
  presence: Record<string, { open: boolean; seq: number }>
  /** Whose next portrait comes to nothing. */
  failing?: string[]
}

const DRAWING_MS = 8000
const APPEARANCE_MAX = 2500

const portraitsIn = (backend: Backend): Portraits =>
  backend.state.slice<Portraits>('writerPortraits', () => ({ jobs: [], presence: {} }))

function finish(backend: Backend, job: JobRecord): void {
  const { ownerUserId, appearanceText, effect } = job
  const { presence, failing = [], jobs } = portraitsIn(backend)
  // A job ends at most once, so its payment isn't released twice and no second picture is stored.
  // The last check stops a delayed call for a job that was removed with its user in the meantime.
  if (job.resultObjectKey || job.hasFailed || !jobs.includes(job)) return
  if (failing.includes(ownerUserId)) {
    // Takes out a single mention, so a user who is listed twice has two portraits fail.
    failing.splice(failing.indexOf(ownerUserId), 1)
    job.hasFailed = true
    if (job.paymentId) releaseBatteries(backend, ownerUserId, job.paymentId)
    return backend.state.changed()
  }
  const drawing = throughLens(drawPersonPhoto(looksFromText(appearanceText)), effect)
  job.resultObjectKey = storeMedia(backend, ownerUserId, new TextEncoder().encode(drawing))
  backend.state.changed()
  // Whoever has the pages open sees it there.
  if (presence[ownerUserId]?.open) return
  notify(backend, ownerUserId, {
    source: 'tuijian',
    category: 'writer_portrait_ready',
    title: '照片生成好了',
    body: '去看看Ta的样子',
    target: 'writer_portrait_records',
  })
}

function toWire(context: RequestContext, job: JobRecord) {
  const { id, lensName, appearanceText, createdAt, resultObjectKey, hasFailed } = job
  // The media address is resolved against the address of the request, so the client gets an
  // absolute one. Without a result it is an empty string, not null.
  const resultUrl = resultObjectKey ? new URL(mediaUrl(resultObjectKey), context.req.url).href : ''
  return {
    id,
    status: hasFailed ? 'failed' : resultObjectKey ? 'succeeded' : 'processing',
    lensName,
    appearanceText,
    createdAt,
    resultUrl,
    resultObjectKey: resultObjectKey ?? '',
    errorCode: hasFailed ? 'generation_failed' : '',
  }
}

/** Portraits drawn from a written appearance. */
export const writerPortraits: CreateDomain = (backend) => {
  // Claims the pictures of existing jobs as media in use; a job that is gone no longer claims its
  // own.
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
    // Any lensKind other than 'user', a missing one included, searches the official lenses.
    const lenses = body.lensKind === 'user' ? userLenses(backend, context) : OFFICIAL_LENSES
    const lens = lenses.find(({ id }) => id === body.lensId)
    if (!lens) throw new ApiFailure(400, 'invalid_image_lens')
    return { lensName: lens.displayName, effect: lensEffect(lens.id), price: lens.batteryAmount }
  }
  // With the instant setting the job is finished before draw returns, so the answer to the POST
  // already carries its outcome; otherwise it says 'processing'.
  const draw = (job: JobRecord) =>
    backend.settings.instant ? finish(backend, job) : backend.later(DRAWING_MS, () => finish(backend, job))
  // Takes up jobs that the stored state still holds unfinished. Their wait starts again at the
  // full 8 seconds, however long they had waited before.
  for (const job of portraitsIn(backend).jobs) if (!job.resultObjectKey && !job.hasFailed) draw(job)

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
        context.json({
          jobs: jobsOf(context)
            .toReversed()
            .map((job) => toWire(context, job)),
        }),
      )
      app.post(`${base}/jobs`, async (context) => {
        const body = await readJson(context)
        const appearanceText = text(body.appearance)
        if (!appearanceText) throw new ApiFailure(400, 'appearance_required')
        if (appearanceText.length > APPEARANCE_MAX) throw new ApiFailure(400, 'appearance_too_long')
        const { userId } = context.get('session')
        // The price is split off because it is needed for the payment only and has no place in the
        // job. An unknown lens throws here, before any batteries are spent.
        const { price, ...lens } = lensFor(context, body)
        const job: JobRecord = {
          id: randomUUID(),
          ownerUserId: userId,
          ...lens,
          appearanceText,
          createdAt: new Date().toISOString(),
          resultObjectKey: null,
          seen: false,
          paymentId: spendBatteries(backend, userId, price, '生成照片'),
        }
        // The job must be in the list before draw runs: finish ignores jobs that it doesn't find
        // there, and in instant mode it runs straight away.
        portraitsIn(backend).jobs.push(job)
        backend.state.changed()
        draw(job)
        return context.json({ job: toWire(context, job) })
      })
      app.get(`${base}/jobs/:id`, (context) => context.json({ job: toWire(context, jobOf(context)) }))
      app.post(`${base}/jobs/:id/seen`, (context) => {
        jobOf(context).seen = true
        backend.state.changed()
        return context.body(null, 204)
      })
      app.post(`${base}/presence`, async (context) => {
        const { userId } = context.get('session')
        const { open, seq } = await readJson(context)
        const { presence } = portraitsIn(backend)
        // Before the first message the last number counts as -1, so a sequence that starts at 0 is
        // accepted.
        const last = presence[userId]?.seq ?? -1
        // Messages may arrive out of order, and only a higher number changes the presence. After
        // number 5 has closed the page, a late number 4 that says open is ignored and answered
        // with applied false and seq 5.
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
    control(app) {
      app.post('/portraits/fail', async (context) => {
        const portraits = portraitsIn(backend)
        // Adds one mention of the user, which uses up one portrait in finish.
        portraits.failing = [...(portraits.failing ?? []), text((await readJson(context)).userId)]
        return context.json({})
      })
    },
  }
}
