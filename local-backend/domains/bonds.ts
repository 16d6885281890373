/*
 * Shows how far the bond between a user's persona and a character has grown, and lets messages
 * move it. A user message in a direct chat goes to the growth code after a short delay; the routes
 * read the resulting bond, page through its changes and give levels for many characters at once.
 * The routes for a single character first settle the two sides through pairOf, which asks playerOf
 * for the user's side. A bond is keyed by two character ids and goes when either is gone.
 */
import { membersOf } from '../chat/records'
import { onUserMessage } from '../chat/sending'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import {
  ATTRIBUTE_STEPS,
  attributeStageOf,
  bondBetween,
  bondsIn,
  experienceOf,
  grow,
  levelOf,
  listen,
  stageOf,
  statusTagOf,
  TOP_LEVEL,
  type Bond,
  type BondChange,
} from '../life/bond-growth'
import { BOND_ATTRIBUTES, BOND_STAGES } from '../people/bonds'
import { firstFriendOf } from '../people/first-friend'
import {
  activePersonaOf,
  charactersOf,
  findByVirtualAccount,
  findCharacter,
  onPeopleGone,
  type CharacterRecord,
} from './characters'

const PAGE_SIZE = 20
const MOST_AT_ONCE = 200
/**
 * How long after a message the bond takes notice of it.
 */
const NOTICED_MS = 5000

const PLATE = {
  maxLevel: TOP_LEVEL,
  bands: BOND_STAGES.map(({ min, fill }) => ({ min, fill })),
  cap: { background: '#3C2A24', color: '#FFE566', glow: '#FFF6B0' },
}

/** How the user and a character stand to each other, and how they came there. */
export const bonds: CreateDomain = (backend) => {
  onPeopleGone(backend, () => {
    for (const pair of Object.keys(bondsIn(backend))) {
      // A key is two character ids joined by a colon. One that can't be found is enough to drop
      // the bond.
      if (!pair.split(':').every((id) => findCharacter(backend, id))) delete bondsIn(backend)[pair]
    }
  })
  onUserMessage(backend, (message, conversation) => {
    const members = membersOf(backend, conversation)
    const npc = members.find(({ characterType }) => characterType === 'npc')
    const persona = members.find(
      ({ virtualAccountId }) => virtualAccountId === message.senderVirtualAccountId,
    )
    // Group chats, characters that aren't cultivated and senders who aren't members leave the bond
    // alone.
    if (conversation.kind !== 'direct' || !npc || !persona || npc.cultivationType !== 'cultivate') return
    backend.later(NOTICED_MS, () => listen(backend, persona, npc, message.body))
  })

  return {
    routes(app) {
      const base = '/v1/relationship-progression'
      app.get(`${base}/npcs/:npc`, (context) => {
        const { npc, persona, status } = pairOf(backend, context)
        // Having no persona isn't an error: the client gets the reason as a status and can show
        // it.
        if (!persona) return context.json({ status })
        return context.json({
          status,
          identityKey: npc.id,
          plate: PLATE,
          ...describe(bondBetween(backend, persona, npc)),
        })
      })
      app.get(`${base}/npcs/:npc/changes`, (context) => {
        const { npc, persona, status } = pairOf(backend, context)
        if (!persona) return context.json({ status, items: [], nextCursor: null })
        const { changes } = bondBetween(backend, persona, npc)
        const beforeId = context.req.query('beforeId')
        // The page starts after the named change: if it is at index 19, start is 20. An id that
        // isn't found gives -1 + 1 = 0, so the list begins again from the front.
        const start = beforeId ? changes.findIndex(({ id }) => id === beforeId) + 1 : 0
        const items = changes.slice(start, start + PAGE_SIZE)
        // Set just when more changes follow. With 45 changes, the page from 20 ends in a cursor,
        // while the one from 40 has none because 60 is past the end.
        const last = start + PAGE_SIZE < changes.length ? items.at(-1) : undefined
        return context.json({
          status,
          items: items.map(changeToWire),
          nextCursor: last ? { createdAt: last.occurredAt, id: last.id } : null,
        })
      })
      app.post(`${base}/npcs/:npc/changes/:change/zh-translation`, (context) => {
        const { npc, persona } = pairOf(backend, context)
        // Without a persona the list is empty, so this ends in the same 404 as an unknown change.
        const changes = persona ? bondBetween(backend, persona, npc).changes : []
        const change = changes.find(({ id }) => id === context.req.param('change'))
        if (!change?.zh) throw new ApiFailure(404, 'relationship_change_not_found')
        // Until now changeToWire has held the text back as zh. Copied to zhTranslation, it is sent
        // with the change from here on.
        change.zhTranslation = change.zh
        backend.state.changed()
        return context.json({ zhTranslation: change.zhTranslation })
      })
      app.post(`${base}/npc-levels`, async (context) => {
        const { npcCharacterIds } = await readJson(context)
        if (!Array.isArray(npcCharacterIds) || npcCharacterIds.length > MOST_AT_ONCE) {
          throw new ApiFailure(400, 'invalid_npc_character_ids')
        }
        const persona = playerOf(backend, context)
        // Goes through the user's characters and not through the ids, so foreign and unknown ids
        // fall out, a repeated id counts once, and the answer keeps the characters' order.
        const asked = charactersOf(backend, context.get('session').userId).filter(
          ({ id, cultivationType }) => cultivationType === 'cultivate' && npcCharacterIds.includes(id),
        )
        const items = asked.flatMap((npc) => {
          // When the user isn't acting as a persona the items are empty, but the plate is still
          // sent.
          if (persona?.characterType !== 'persona') return []
          const level = levelOf(bondBetween(backend, persona, npc))
          return [{ npcCharacterId: npc.id, level, color: stageOf(level).fill }]
        })
        return context.json({ plate: PLATE, items })
      })
    },
    control(app) {
      /** 林夏's bond grows at once, as after a few warm words: `{userId}`. */
      app.post('/bonds/grow', async (context) => {
        const { friend, persona } = firstFriendOf(backend, text((await readJson(context)).userId))
        const bond = bondBetween(backend, persona, friend)
        // Puts the words in directly and grows at once, past the delay and the conditions that a
        // real message goes through.
        bond.said.push('在吗', '想你了')
        grow(backend, persona, friend)
        return context.json({ level: levelOf(bond) })
      })
    },
  }
}

/** Whom the user acts as: somebody whose phone they look into, or one of their own personas. */
function playerOf(backend: Backend, context: RequestContext): CharacterRecord | null {
  const { userId } = context.get('session')
  const acting = text(context.req.header('x-acting-character-id'))
  const account = text(context.req.header('x-virtual-account-id'))
  // The acting header wins over the account header, and the active persona counts just when both
  // are missing. A header that names nobody doesn't fall back to the persona.
  const player = acting
    ? findCharacter(backend, acting)
    : account
      ? findByVirtualAccount(backend, account)
      : activePersonaOf(backend, userId)
  // The headers come from the client, so the character found by them must belong to the user.
  if (player && player.ownerUserId !== userId) throw new ApiFailure(403, 'acting_forbidden')
  return player
}

/** The two sides of the bond that the path names. Without a persona the status says why there is none. */
function pairOf(backend: Backend, context: RequestContext) {
  const npc = findCharacter(backend, context.req.param('npc') ?? '')
  // Unknown, deleted and somebody else's characters all give the same 404, so the answer doesn't
  // tell which it was.
  if (!npc || npc.deletedAt || npc.ownerUserId !== context.get('session').userId) {
    throw new ApiFailure(404, 'relationship_npc_not_found')
  }
  // Asked before the cultivation check, so acting as somebody else's character is refused even
  // where the status would be disabled.
  const player = playerOf(backend, context)
  // The order decides the status: a character that isn't cultivated gives disabled, whether or not
  // there is a persona.
  if (npc.cultivationType !== 'cultivate') return { npc, persona: null, status: 'disabled' }
  if (!player) return { npc, persona: null, status: 'no_mask' }
  if (player.characterType !== 'persona') return { npc, persona: null, status: 'player_not_persona' }
  return { npc, persona: player, status: 'ready' }
}

/**
 * Turns the bare experience numbers into levels and stages with their bounds, so the client can
 * draw progress bars without knowing the steps. At the top level there is no next bound, so it is
 * null.
 */
function describe(bond: Bond) {
  const level = levelOf(bond)
  const { key, name, fill } = stageOf(level)
  const statusTag = statusTagOf(bond)
  return {
    bond: {
      experience: bond.experience,
      level,
      currentLevelMinExperience: experienceOf(level),
      nextLevelMinExperience: level < TOP_LEVEL ? experienceOf(level + 1) : null,
      stage: { stageKey: key, displayName: name, color: fill },
    },
    statusTag,
    description: statusTag?.description ?? '多聊聊，你们会慢慢熟起来。',
    attributes: BOND_ATTRIBUTES.map(
      ({ key: attributeKey, name: displayName, description, iconKey, stages }) => {
        // An attribute that has never grown has no entry and counts as 0.
        const experience = bond.attributes[attributeKey] ?? 0
        // The index serves both ATTRIBUTE_STEPS and the stage names, so the two must stay in the
        // same order. At index 2 the bar runs from step 2 to step 3, or to null if step 2 is the
        // last.
        const at = attributeStageOf(experience)
        return {
          attributeKey,
          displayName,
          description,
          iconKey,
          experience,
          currentStageMinExperience: ATTRIBUTE_STEPS[at],
          nextStageMinExperience: ATTRIBUTE_STEPS[at + 1] ?? null,
          stage: { stageKey: `${attributeKey}_${at}`, displayName: stages[at] },
          stages: stages.map((stage, index) => ({
            stageKey: `${attributeKey}_${index}`,
            displayName: stage,
            minExperience: ATTRIBUTE_STEPS[index],
          })),
        }
      },
    ),
  }
}

/**
 * Takes the Chinese text out and tells just that there is one. The flag stays true after the
 * translation has been asked for.
 */
function changeToWire({ zh, ...change }: BondChange) {
  return { ...change, canRequestZhTranslation: zh !== undefined }
}
