/*
 * Makes a photo of two characters as a paid job that ends in a stored drawing or in a refund.
 * begin checks the request, takes the batteries and stores the job. No timer ends it: each user
 * route goes through jobsOf, which lets endIfReady finish whatever is due, so a job nobody asks
 * about stays as it is. Jobs and the fates set for coming jobs share one state slice, and control
 * routes fill both for demonstrations and tests.
 */
import { randomUUID } from 'node:crypto'
import { drawCouple, type CoupleShot } from '../art/couples'
import { portraitOf, throughLens, type LensEffect } from '../art/lenses'
import type { PortraitStyle } from '../art/portraits'
import { giveAsset, spendBatteries } from '../battery/assets'
import { conversationFor } from '../chat/delivery'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { FIRST_FRIENDS } from '../people/first-friends'
import { MARKETPLACE } from '../people/marketplace'
import { portraitUrl } from '../people/portraits'
import { activePersonaOf, charactersOf, onPeopleGone, ownCharacter, type CharacterRecord } from './characters'
import { lensCostFor, lensEffectFor } from './image-lenses'
import { mediaUrl, onMediaUseAsked, ownMediaKey, readMedia, storeMedia } from './media'

interface JobRecord {
  id: string
  ownerUserId: string
  sceneObjectKey: string
  shot: CoupleShot
  effect: LensEffect
  /**
   * What was paid at the start, kept so that a refund gives back the same amount even if the price
   * has changed since.
   */
  batteryAmount: number
  createdAt: string
  /** Milliseconds since 1970; whoever asks after that finds the job ended. */
  readyAt: number
  /** Why it will fail; never ready when it is stuck. */
  fate: { outcome: 'failed' | 'stuck'; errorCode: string } | null
  status: 'processing' | 'succeeded' | 'failed'
  /**
   * Empty until the job has succeeded; a failed job keeps it empty.
   */
  resultObjectKey: string
}

interface CouplePhotos {
  jobs: JobRecord[]
  /** By user: how their next job will end. */
  nextFates: Record<string, JobRecord['fate']>
}

const MAKING_MS = 12_000
const PAGE_SIZE = 20
const TITLE = '合照'
const DEMO_POSES = ['并肩散步', '正面拥抱', '亲吻', '一起看电视', '对方在左边拍', '抱躺', '牵手']

const photosIn = (backend: Backend): CouplePhotos =>
  backend.state.slice<CouplePhotos>('coupleSelfie', () => ({ jobs: [], nextFates: {} }))

/**
 * Ends a job at most once: the status check keeps later reads from refunding or drawing again. A
 * job begun at 0 ms is still processing at 11,999 and ends at the first read from 12,000 on.
 */
function endIfReady(backend: Backend, job: JobRecord): void {
  if (job.status !== 'processing' || job.fate?.outcome === 'stuck' || Date.now() < job.readyAt) return
  // Only a failing fate gets here, since a stuck job has returned above.
  if (job.fate) {
    job.status = 'failed'
    const { batteryAmount: amount } = job
    giveAsset(backend, job.ownerUserId, { assetType: 'COIN', amount, kind: 'compensation', title: TITLE })
  } else {
    const drawing = throughLens(drawCouple(job.shot), job.effect)
    // The status changes after the drawing is stored, so if drawing throws, the job stays in
    // progress and the next read tries again.
    job.resultObjectKey = storeMedia(backend, job.ownerUserId, new TextEncoder().encode(drawing))
    job.status = 'succeeded'
  }
  backend.state.changed()
}

function toWire(context: RequestContext, job: JobRecord) {
  // The address is absolute, built on the one the client used for this request.
  const imageUrl = job.resultObjectKey ? new URL(mediaUrl(job.resultObjectKey), context.req.url).href : ''
  return {
    jobId: job.id,
    status: job.status,
    error: job.status === 'failed' ? (job.fate?.errorCode ?? '') : '',
    imageUrl,
    // Drawn in a few kilobytes, a photo is its own thumbnail.
    thumbUrl: imageUrl,
    resultObjectKey: job.resultObjectKey,
    createdAt: job.createdAt,
  }
}

/** As on the character's own portrait, or as their profile tells. */
function looksOf({ avatarUrl, displayName, structuredProfile }: CharacterRecord): PortraitStyle {
  // A known character is recognised by the address of their portrait; with any other picture the
  // looks come from name, gender and appearance.
  const known = [...FIRST_FRIENDS, ...MARKETPLACE].find(({ key }) => avatarUrl === portraitUrl(key))
  const { gender, appearance_description: appearance } = structuredProfile
  return known?.portrait ?? portraitOf(`${displayName} ${text(gender)} ${text(appearance)}`)
}

/**
 * Refuses nothing: unusable values fall back to defaults. A height of 250 becomes 200, and 0 or a
 * word becomes 165 for A and 185 for B. A colour must be # and six hex digits. seenBy is set only
 * for a selfie whose eyeView is A or B.
 */
function readShot(body: Record<string, unknown>, mask: CharacterRecord, peer: CharacterRecord): CoupleShot {
  const person = (character: CharacterRecord, color: unknown, height: unknown, usualHeight: number) => ({
    looks: looksOf(character),
    isWoman: text(character.structuredProfile.gender) === '女',
    color: /^#[\da-f]{6}$/i.test(text(color)) ? text(color) : '#c3b2ce',
    height: Math.min(200, Math.max(140, Number(height) || usualHeight)),
  })
  const eyeView = text(body.eyeView)
  return {
    A: person(mask, body.colorA, body.heightA, 165),
    B: person(peer, body.colorB, body.heightB, 185),
    seenBy: body.view === 'selfie' && (eyeView === 'A' || eyeView === 'B') ? eyeView : null,
    pose: text(body.poseLabel),
    hands: text(body.handNote),
    isNight: body.night === true,
  }
}

/** Photos of the user's persona together with somebody. */
export const coupleSelfie: CreateDomain = (backend) => {
  // Scene and result both count as used for as long as the job is kept, whatever its status.
  onMediaUseAsked(backend, (key) =>
    photosIn(backend).jobs.some((job) => job.resultObjectKey === key || job.sceneObjectKey === key),
  )
  onPeopleGone(backend, (userId) => {
    const photos = photosIn(backend)
    photos.jobs = photos.jobs.filter(({ ownerUserId }) => ownerUserId !== userId)
    delete photos.nextFates[userId]
  })

  /** The user's own, each ended when its time has come. */
  const jobsOf = (userId: string): JobRecord[] => {
    // The filter copies the list but not the jobs, so what endIfReady changes is changed in the
    // state.
    const jobs = photosIn(backend).jobs.filter(({ ownerUserId }) => ownerUserId === userId)
    jobs.forEach((job) => endIfReady(backend, job))
    return jobs
  }
  const jobOf = (context: RequestContext): JobRecord => {
    const { userId } = context.get('session')
    // Searches the user's own jobs only, so somebody else's id gives the same 404 as an unknown
    // one.
    const job = jobsOf(userId).find(({ id }) => id === context.req.param('id'))
    if (!job) throw new ApiFailure(404, 'couple_selfie_job_not_found')
    return job
  }

  function begin(userId: string, body: Record<string, unknown>): JobRecord {
    // All checks come before the payment, so a refused request costs nothing. The function never
    // awaits, so two requests for one scene cannot both miss the earlier job and pay twice.
    const sceneObjectKey = ownMediaKey(backend, userId, body.sceneObjectKey)
    const mask = ownCharacter(backend, userId, text(body.maskCharacterId))
    const peer = ownCharacter(backend, userId, text(body.peerCharacterId))
    conversationFor(backend, mask.virtualAccountId, text(body.conversationLocalId))
    // jobsOf has already ended what was due, so a job that has just failed frees its scene.
    // Otherwise the scene alone decides: another pose on the same picture brings back the earlier
    // job, a stuck one included.
    const earlier = jobsOf(userId).find(
      (job) => job.sceneObjectKey === sceneObjectKey && job.status !== 'failed',
    )
    if (earlier) return earlier

    const photos = photosIn(backend)
    // Price and effect follow the peer's lens, not the mask's.
    const batteryAmount = lensCostFor(backend, peer.id)
    // Throws when the balance is too low, before any job exists.
    spendBatteries(backend, userId, batteryAmount, TITLE)
    const job: JobRecord = {
      id: randomUUID(),
      ownerUserId: userId,
      sceneObjectKey,
      shot: readShot(body, mask, peer),
      effect: lensEffectFor(backend, peer.id),
      batteryAmount,
      createdAt: new Date().toISOString(),
      readyAt: Date.now() + (backend.settings.instant ? 0 : MAKING_MS),
      fate: photos.nextFates[userId] ?? null,
      status: 'processing',
      resultObjectKey: '',
    }
    // A fate holds for one job; the one after it ends normally.
    delete photos.nextFates[userId]
    photos.jobs.push(job)
    backend.state.changed()
    return job
  }

  /** With the first friend, a minute apart. */
  function addFinished(userId: string, count: number): void {
    // Adds jobs that are free and already due: with readyAt 0 and no fate, the first read draws
    // them. Every third is at night, and the poses start over after seven.
    const mask = activePersonaOf(backend, userId)
    const peer = charactersOf(backend, userId).find(({ characterType }) => characterType === 'npc')
    if (!mask || !peer) throw new ApiFailure(404, 'not_found')
    for (let at = 0; at < count; at++) {
      const poseLabel = DEMO_POSES[at % DEMO_POSES.length]
      photosIn(backend).jobs.push({
        id: randomUUID(),
        ownerUserId: userId,
        sceneObjectKey: '',
        shot: readShot({ poseLabel, night: at % 3 === 2, colorB: '#738fae' }, mask, peer),
        effect: lensEffectFor(backend, peer.id),
        batteryAmount: 0,
        createdAt: new Date(Date.now() - at * 60_000).toISOString(),
        readyAt: 0,
        fate: null,
        status: 'processing',
        resultObjectKey: '',
      })
    }
    backend.state.changed()
  }

  return {
    routes(app) {
      const base = '/v1/couple-selfie/jobs'
      app.post(base, async (context) => {
        const { userId } = context.get('session')
        return context.json(toWire(context, begin(userId, await readJson(context))))
      })
      app.get(base, (context) => {
        const { createdAt = '', id = '' } = context.req.query()
        // ISO times in one format sort as text in order of time, and the id settles equal times.
        const order = (job: Pick<JobRecord, 'createdAt' | 'id'>) => `${job.createdAt} ${job.id}`
        // Only what sorts strictly before the cursor is kept, so the last photo of a page does not
        // come again. Without both parts of the cursor the list starts at the newest.
        const older = jobsOf(context.get('session').userId)
          .filter((job) => job.status === 'succeeded')
          .filter((job) => !createdAt || !id || order(job) < order({ createdAt, id }))
          .sort((a, b) => (order(a) < order(b) ? 1 : -1))
        const page = older.slice(0, PAGE_SIZE)
        // A cursor is given only when more remains: 23 photos give the 20th as cursor, exactly 20
        // give none.
        const last = older.length > PAGE_SIZE ? page.at(-1) : undefined
        return context.json({
          items: page.map((job) => toWire(context, job)),
          nextCreatedAt: last?.createdAt ?? '',
          nextId: last?.id ?? '',
        })
      })
      app.get(`${base}/:id`, (context) => context.json(toWire(context, jobOf(context))))
      app.get(`${base}/:id/image`, (context) => {
        // Looking the job up also ends it when due, so this may be the first request after the
        // wait.
        const { resultObjectKey } = jobOf(context)
        if (!resultObjectKey) throw new ApiFailure(404, 'couple_selfie_image_unavailable')
        return readMedia(backend, resultObjectKey)
      })
    },
    control(app) {
      app.post('/couple-selfie/next', async (context) => {
        const { userId, outcome, errorCode } = await readJson(context)
        // Replaces a fate not yet used. Any outcome but stuck means failed.
        photosIn(backend).nextFates[text(userId)] = {
          outcome: outcome === 'stuck' ? 'stuck' : 'failed',
          errorCode: text(errorCode) || 'couple_selfie_failed',
        }
        return context.json({})
      })
      app.post('/couple-selfie/photos', async (context) => {
        const { userId, count } = await readJson(context)
        addFinished(text(userId), Number(count) || 1)
        return context.json({})
      })
    },
  }
}
