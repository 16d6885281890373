/*
 * Sells characters written from a user's answers. The signal charges batteries, writes the whole
 * character at once and stores it as a draft with a ready time in the future; the draft route then
 * hides the result until that time has passed, so no job runs in between. The text comes from
 * fixed sentences, the answers and the traits read from the user's wish.
 */
import { randomUUID } from 'node:crypto'
import { splitTagList } from '../../src/characters/data/tag-list'
import { spendBatteries } from '../battery/assets'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, isRecord, text } from '../http'
import { AI_WIZARD_STEPS } from '../people/ai-wizard'
import { randomName } from '../people/names'
import { traitsOfWish } from '../people/wish-words'
import { onPeopleGone } from './characters'

interface AiDraft {
  id: string
  ownerUserId: string
  displayName: string
  structuredProfile: Record<string, unknown>
  /** Milliseconds since 1970. */
  readyAt: number
}

const PRICE = 3
const WRITING_MS = 9000

/**
 * Hands out the stored array itself, so callers have to change it in place for the change to be
 * kept.
 */
const draftsIn = (backend: Backend) =>
  backend.state.slice('aiCharacterDrafts', () => ({ drafts: [] as AiDraft[] })).drafts

/** Characters that are written from a few answers. */
export const aiDrafts: CreateDomain = (backend) => {
  onPeopleGone(backend, (userId) => {
    const all = draftsIn(backend)
    // The filtered copy is built before splice empties the array, and refilling that same array
    // keeps the one the state holds.
    all.splice(0, all.length, ...all.filter(({ ownerUserId }) => ownerUserId !== userId))
  })

  return {
    routes(app) {
      const base = '/v1/tuijian/ai-character'
      app.get(`${base}/wizard`, (context) =>
        context.json({
          steps: AI_WIZARD_STEPS,
          editorTemplateKey: 'ca_tuijian',
          generationBatteryCost: PRICE,
        }),
      )
      app.get(`${base}/drafts/:id`, (context) => {
        const { userId } = context.get('session')
        // Matches id and owner together, so another user's draft looks like a missing one.
        const draft = draftsIn(backend).find(
          ({ id, ownerUserId }) => id === context.req.param('id') && ownerUserId === userId,
        )
        if (!draft) throw new ApiFailure(404, 'draft_not_found', '没有找到这份草稿')
        const { id, displayName, structuredProfile, readyAt } = draft
        const isReady = Date.now() >= readyAt
        return context.json({
          draft: isReady
            ? { id, status: 'generated', displayName, structuredProfile }
            : { id, status: 'processing', displayName: '', structuredProfile: {} },
        })
      })
    },
    signals: {
      'tuijian.ai_character_draft_request': ({ userId, payload }) => {
        const answers = isRecord(payload.answers) ? payload.answers : {}
        // Charged first: if this throws, no draft is stored.
        spendBatteries(backend, userId, PRICE, 'AI 生成角色')
        const draft: AiDraft = {
          id: randomUUID(),
          ownerUserId: userId,
          ...writeCharacter(answers),
          readyAt: Date.now() + (backend.settings.instant ? 0 : WRITING_MS),
        }
        draftsIn(backend).push(draft)
        backend.state.changed()
        return { draftId: draft.id }
      },
    },
  }
}

/** Keeps every answer and adds what is missing. */
function writeCharacter({ displayName, ...answers }: Record<string, unknown>) {
  // Drops empty lists and answers without text, so that a blank field cannot overwrite a default
  // further down.
  const given = Object.fromEntries(
    Object.entries(answers).filter(([, value]) => (Array.isArray(value) ? value.length : text(value))),
  )
  const wish = text(given.role_summary)
  // The wish decides the traits; without one, the given name is used instead.
  const traits = traitsOfWish(wish || text(displayName))
  const gender = text(given.gender) || traits.gender
  const listed = splitTagList(given.occupation ?? traits.occupation)
  // Flattening lets a single hobby and a list of hobbies end up in the same shape.
  const hobbies = [given.hobbies ?? traits.hobbies].flat()
  const name = text(displayName) || (randomName(gender, []) ?? '阿遥')
  const story = [
    wish,
    `${name}是${listed.join('、')}，平时喜欢${hobbies.join('、')}。`,
    '忙的时候话不多，忙完第一件事就是找你说今天遇见了什么。',
    '记性很好，你随口提过的小事，过几天会突然变成一个惊喜。',
  ]
  // Order matters here. Answers replace the defaults above them, so a given age wins over '22',
  // while the fields after the spread win over the answers: gender, occupation and hobbies in
  // their prepared form, a fixed language, and a summary that opens with the wish.
  return {
    displayName: name,
    structuredProfile: {
      age: '22',
      personality: traits.personality,
      mbti: traits.mbti,
      relationship: '好友',
      catchphrase: '等我一下，马上来',
      ...given,
      gender,
      occupation: listed,
      hobbies,
      common_language: '普通话',
      role_summary: story.filter(Boolean).join('\n'),
    },
  }
}
