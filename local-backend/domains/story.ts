/*
 * Runs interactive stories between a user's persona and chosen characters. Signals drive a story:
 * create leads to proposed openings, commit fixes the scene, and each choice leads to the next
 * round, until the end signal stops it. Signals are acknowledged at once; the text follows after a
 * delay as a command through the hub. The routes only list, show and delete what the signals have
 * built. Work that is delayed checks first whether its story still exists and is active.
 */
import { randomUUID } from 'node:crypto'
import type { CreateDomain, SignalHandler, SignalInput } from '../context'
import { ApiFailure, text, type RequestContext } from '../http'
import {
  ANSWERS_TO_OWN_LINES,
  GENRE_TAGS,
  OPEN_BEATS,
  STORY_FRAMES,
  type StoryBeat,
  type StoryFrame,
} from '../people/stories'
import {
  activePersonaOf,
  charactersOf,
  findByVirtualAccount,
  findCharacter,
  onPeopleGone,
  ownCharacter,
} from './characters'
import { areFriends } from './friends'

interface Round {
  roundId: string
  /**
   * Counts from 1 by place in the story, while beat counts from 0 and picks the text.
   */
  roundIndex: number
  body: string
  beat: number
  options: { optionKey: string; optionText: string; sortOrder: number }[]
  selectedOptionKey: string | null
  selectedText: string
  isEnding: boolean
}

interface Story {
  sessionId: string
  userId: string
  initiatorId: string
  peerIds: string[]
  genreTags: string[]
  candidates: { candidateId: string; slotIndex: number; shortTitle: string; bodyText: string }[]
  /**
   * Null until an opening is committed, which is also how a second commit is noticed.
   */
  scene: { short_title: string; body_text: string; frame: string } | null
  rounds: Round[]
  status: 'active' | 'ended'
  createdAt: string
}

const APP = 'dovuvarozire'
const ROOT = `/v1/${APP}`
const SCENE_MS = 4200
const ROUND_MS = 3000

/**
 * A story whose frame matches no title, as when the user wrote the opening, goes by the open
 * beats.
 */
const beatsOf = ({ scene }: Story): StoryBeat[] =>
  STORY_FRAMES.find(({ title }) => title === scene?.frame)?.beats ?? OPEN_BEATS

/** Tells stories with the user's characters: openings by genre, then beat after beat. */
export const story: CreateDomain = (backend) => {
  const state = backend.state.slice('story', () => ({ stories: [] as Story[] }))
  onPeopleGone(backend, (userId) => {
    // Stories stay while the user has any character left; names that can't be found are then
    // replaced by a general word.
    if (!charactersOf(backend, userId).length) {
      state.stories = state.stories.filter((each) => each.userId !== userId)
    }
  })

  const find = (userId: string, sessionId: unknown): Story => {
    // Another user's story gives the same answer as one that doesn't exist.
    const found = state.stories.find((each) => each.sessionId === sessionId && each.userId === userId)
    if (!found) throw new ApiFailure(404, 'story_session_not_found', '这段故事已经不在了')
    return found
  }
  // The id comes from the path, or from the query for the route without one.
  const ofRequest = (context: RequestContext) =>
    find(context.get('session').userId, context.req.param('id') ?? context.req.query('sessionId'))
  const nameOf = (id: string | undefined) => findCharacter(backend, id ?? '')?.displayName ?? '对方'
  // Only the first peer is named in the text, however many take part.
  const told = (line: string, { peerIds, initiatorId }: Story): string =>
    line.replaceAll('{ta}', nameOf(peerIds[0])).replaceAll('{me}', nameOf(initiatorId))

  // The whole story as one text, with the user's choices marked between the bodies. Empty parts
  // fall out, so a round without a choice adds only its body.
  const scrollOf = ({ rounds }: Story): string =>
    rounds
      .flatMap(({ body, selectedText }) => [
        body,
        selectedText && `[user-choice]${selectedText}[/user-choice]`,
      ])
      .filter(Boolean)
      .join('\n\n')
  const send = ({ userId }: Story, type: string, payload: Record<string, unknown>) =>
    backend.hub.command(userId, { appId: APP, commandType: `${APP}.${type}`, payload })

  const propose = (made: Story) => {
    const fits = ({ tags }: StoryFrame) => tags.filter((tag) => made.genreTags.includes(tag)).length
    // Most shared tags first: 2 against 1 gives a negative result and puts the former ahead. Equal
    // frames fall in random order. The copy keeps the sort from reordering the shared list.
    const frames = [...STORY_FRAMES].sort((a, b) => fits(b) - fits(a) || Math.random() - 0.5).slice(0, 3)
    made.candidates = frames.map(({ title, opening }, slotIndex) => ({
      candidateId: randomUUID(),
      slotIndex,
      shortTitle: title,
      bodyText: told(opening, made),
    }))
    backend.state.changed()
    send(made, 'show_scene_candidates', { storySessionId: made.sessionId, candidates: made.candidates })
  }

  /** How the story goes on after the last choice. */
  const tell = (made: Story, then: string, beat: number) => {
    const beats = beatsOf(made)
    // Past the last beat the open beats go round: if there were five, beat 7 would take the one at
    // index 2.
    const { text: body, options } = beats[beat] ?? OPEN_BEATS[beat % OPEN_BEATS.length]!
    // The reaction to the last choice opens the body, followed by the new beat. Options are
    // lettered a, b, c by position. With four beats, the round at beat 3 is an ending, and so is
    // each later one.
    const round: Round = {
      roundId: randomUUID(),
      roundIndex: made.rounds.length + 1,
      body: told([then, body].filter(Boolean).join('\n\n'), made),
      beat,
      options: options.map(([choice], index) => ({
        optionKey: String.fromCharCode(97 + index),
        optionText: told(choice, made),
        sortOrder: index,
      })),
      selectedOptionKey: null,
      selectedText: '',
      isEnding: beat >= beats.length - 1,
    }
    made.rounds.push(round)
    show(made, round)
  }
  const show = (made: Story, { roundIndex, roundId, options, isEnding }: Round) => {
    backend.state.changed()
    const { sessionId: storySessionId } = made
    // Sends the whole text so far, not just this round's body.
    const payload = { storySessionId, roundIndex, roundId, assistantBody: scrollOf(made), isEnding, options }
    send(made, 'show_narrative_round', payload)
  }
  /** Whose last round is being written anew. */
  const rewritten = new Set<Story>()
  const later = (made: Story, ms: number, work: () => void) =>
    backend.later(ms, () => {
      // A story deleted or ended during the wait gets no more text.
      if (state.stories.includes(made) && made.status === 'active') work()
    })

  // Wraps a handler so that its changes are reported and a missing result becomes an empty
  // acknowledgement. A handler that throws skips both.
  const saved =
    (handle: (input: SignalInput) => Record<string, unknown> | void): SignalHandler =>
    (input) => {
      const ack = handle(input) ?? {}
      backend.state.changed()
      return ack
    }

  return {
    routes(app) {
      app.get(`${ROOT}/characters`, (context) => {
        const { userId } = context.get('session')
        // The account named in the header decides whose friends are listed; without a match it is
        // the active persona. With neither, the list is empty.
        const viewer =
          findByVirtualAccount(backend, text(context.req.header('x-virtual-account-id')).toLowerCase()) ??
          activePersonaOf(backend, userId)
        const characters = charactersOf(backend, userId)
          .filter((each) => each.characterType === 'npc' && !each.deletedAt)
          .filter((each) => viewer && areFriends(backend, viewer.virtualAccountId, each.virtualAccountId))
          .map((each) => ({
            character_id: each.id,
            display_name: each.displayName,
            character_type: each.characterType,
            avatar_url: each.avatarUrl,
            role_setting: text(each.structuredProfile?.role_summary ?? each.structuredProfile?.occupation),
            eligible_source: 'wechat_friend',
          }))
        return context.json({ characters })
      })
      app.get(`${ROOT}/genre-tags`, (context) => {
        const tags = GENRE_TAGS.flatMap(([category, names]) => names.map((name) => ({ category, name })))
        return context.json({ tags: tags.map((tag, sortOrder) => ({ id: tag.name, ...tag, sortOrder })) })
      })
      app.get(`${ROOT}/sessions`, (context) => {
        const initiator = context.req.query('initiatorCharacterId')
        // Filtering first makes a new array, so sorting leaves the stored order alone. ISO times
        // compare correctly as text, newest first.
        const sessions = state.stories
          .filter(({ userId }) => userId === context.get('session').userId)
          .filter(({ initiatorId }) => !initiator || initiatorId === initiator)
          .sort((a, b) => b.createdAt.localeCompare(a.createdAt))
          .map(({ sessionId, scene, genreTags, initiatorId, status }) => ({
            sessionId,
            sceneTitle: scene?.short_title ?? '',
            genreTags,
            initiatorName: nameOf(initiatorId),
            status,
          }))
        return context.json({ sessions })
      })
      app.get(`${ROOT}/sessions/:id`, (context) => {
        const made = ofRequest(context)
        return context.json({
          session: { sessionId: made.sessionId, status: made.status },
          participants: [
            { role: 'initiator', displayName: nameOf(made.initiatorId) },
            ...made.peerIds.map((id) => ({ role: 'peer', displayName: nameOf(id) })),
          ],
          scene: made.scene,
          rounds: made.rounds.map((round) => ({ ...round, assistantBody: round.body })),
          scrollBody: scrollOf(made),
          currentGeneration: rewritten.has(made) ? { status: 'running' } : null,
        })
      })
      app.delete(`${ROOT}/sessions/:id`, (context) => {
        // ofRequest throws for an unknown story, so indexOf can't give -1 here and cut off the
        // last one.
        state.stories.splice(state.stories.indexOf(ofRequest(context)), 1)
        backend.state.changed()
        return context.json({ ok: true })
      })
      app.get(`${ROOT}/scenes/candidates`, (context) =>
        context.json({
          candidates: ofRequest(context).candidates.map((each) => ({
            candidate_id: each.candidateId,
            slot_index: each.slotIndex,
            short_title: each.shortTitle,
            body_text: each.bodyText,
          })),
        }),
      )
    },
    signals: {
      'story.create': saved(({ userId, payload }) => {
        // Accepts one id or a list of them; empty ones fall out.
        const ids = [payload.selectedCharacterIds].flat().map(text).filter(Boolean)
        const initiator = activePersonaOf(backend, userId)
        if (!ids.length || !initiator) throw new ApiFailure(400, 'story_people_required', '先选一个人吧')
        // Each peer goes through ownCharacter while the story is being built, so a refused id
        // stops it before anything is stored.
        const made: Story = {
          sessionId: randomUUID(),
          userId,
          initiatorId: initiator.id,
          peerIds: ids.map((id) => ownCharacter(backend, userId, id).id),
          genreTags: [payload.genreTags ?? []].flat().map(text),
          candidates: [],
          scene: null,
          rounds: [],
          status: 'active',
          createdAt: new Date().toISOString(),
        }
        state.stories.push(made)
        later(made, SCENE_MS, () => propose(made))
        return { storySessionId: made.sessionId }
      }),
      'story.scene.commit': saved(({ userId, payload }) => {
        const made = find(userId, payload.storySessionId)
        const chosen = made.candidates.find(({ candidateId }) => candidateId === payload.sourceCandidateId)
        // A proposed opening wins over text sent along; without a match, the user's own text is
        // the opening.
        const opening = chosen?.bodyText ?? text(payload.bodyText)
        if (made.scene || !opening) throw new ApiFailure(409, 'story_scene_taken', '故事已经开始了')
        const title = chosen?.shortTitle ?? text(payload.shortTitle)
        // The frame remembers which beats belong to the opening; beatsOf finds them by this title.
        made.scene = { short_title: title, body_text: opening, frame: chosen?.shortTitle ?? '' }
        // The opening leads into the first round, so the scroll starts with it.
        later(made, ROUND_MS, () => tell(made, opening, 0))
      }),
      'story.round.option_select': saved(({ userId, payload }) => {
        const made = find(userId, payload.storySessionId)
        const round = made.rounds.at(-1)
        // Refuses a second choice in the same round and one that was sent for another round.
        if (!round || round.selectedOptionKey || round.roundIndex !== payload.roundIndex) {
          throw new ApiFailure(409, 'story_round_moved_on', '故事已经往下走了')
        }
        // Without a match the user wrote a line of their own, and its text comes from the payload.
        const chosen = round.options.find(({ optionKey }) => optionKey === payload.optionKey)
        round.selectedOptionKey = text(payload.optionKey)
        round.selectedText = chosen?.optionText ?? text(payload.optionText)
        const beats = beatsOf(made)
        // Has to pick the beat just as tell did, since sortOrder is a position in that beat's
        // options.
        const options = (beats[round.beat] ?? OPEN_BEATS[round.beat % OPEN_BEATS.length]!).options
        // A listed choice has its own reaction. A free line gets a general one by turns: beat 4
        // takes index 1.
        const then = chosen ? options[chosen.sortOrder]?.[1] : ANSWERS_TO_OWN_LINES[round.beat % 3]
        later(made, ROUND_MS, () => tell(made, then ?? '', round.beat + 1))
      }),
      'story.round_action': saved(({ userId, payload }) => {
        const made = find(userId, payload.storySessionId)
        const round = made.rounds.at(-1)
        if (!round || round.roundId !== payload.roundId) throw new ApiFailure(404, 'story_round_not_found')
        if (payload.action === 'delete') {
          // The round stays in its place with nothing in it, so the numbers of the rounds don't
          // shift.
          Object.assign(round, { body: '', options: [] })
          return
        }
        // Until the new text comes, the session route reports a running generation.
        rewritten.add(made)
        later(made, ROUND_MS, () => {
          rewritten.delete(made)
          // If the story moved on during the wait, the round is no longer the last and stays as it
          // is.
          if (made.rounds.at(-1) !== round) return
          // Removed before telling, because tell numbers a round by how many there are: with the
          // third gone, two remain and the new one is 3 again.
          made.rounds.pop()
          // The same place in another way.
          const then = made.rounds.length
            ? ANSWERS_TO_OWN_LINES[Math.floor(Math.random() * 3)]
            : made.scene?.body_text
          // The same beat again, with another lead-in; the first round leads in with the opening.
          tell(made, then ?? '', round.beat)
        })
      }),
      'story.generation_retry': saved(({ userId, payload }) => {
        const made = find(userId, payload.storySessionId)
        // Counted when the work runs: after two rounds, at beats 0 and 1, it goes on with beat 2.
        later(made, ROUND_MS, () => tell(made, '', made.rounds.length))
      }),
      'story.end': saved(({ userId, payload }) => {
        const made = find(userId, payload.storySessionId)
        // Read before the status is set, so ending twice is harmless and the answer tells which
        // call did it.
        const alreadyEnded = made.status === 'ended'
        made.status = 'ended'
        return { alreadyEnded }
      }),
    },
  }
}
