/*
 * Sends the user's moves in a story to the server as signals and keeps the store in step with the
 * answers. Such a move goes through `run`, which shows it at once, takes back on failure what it
 * changed early, and passes answer or error on to the caller. Where text is still to come,
 * `loading` stays true after the answer until a command or a new reading of the session settles
 * it. `resumeStory` and the silent refresh both read a story through `fetchProgress`.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { SignalAck } from '@/core/gateway/signal-types'
import { isStillThem } from '@/core/session/forgetting'
import type { StoryApi, StorySessionsQuery } from './story-api'
import { storyProgress } from './story-progress'
import type {
  StoryCharacterRow,
  StoryGenreTag,
  StorySessionDetail,
  StorySessionSummary,
} from './story-records'
import { STORY_INITIAL_STATE, STORY_ROUND_RESET, type StoryState, type StoryStatus } from './story-state'

/**
 * Store, signals and command routing go by this id. The command names and the API's path spell it
 * out again, so it cannot change alone.
 */
export const STORY_APP_ID = 'dovuvarozire'

const WRITING = { status: 'running' as const, retryable: false }
const RUNNING: StoryStatus[] = ['waiting_scene', 'scene_selecting', 'narrating']

/**
 * Builds a new array in which a picked value is taken out and a new one goes last: `['a','b']`
 * toggled with `a` gives `['b']`, and once more `['b','a']`.
 */
const toggled = (list: string[], value: string): string[] =>
  list.includes(value) ? list.filter((each) => each !== value) : [...list, value]

/**
 * Tells stories with the server: it submits, then a command or the session itself brings what comes next.
 * What arrives for a story that the user has left changes nothing.
 */
export class StoryActions {
  /** Rises when the user turns to another story, or to none. */
  private visit = 0

  constructor(
    private readonly signal: Pick<SignalSubmitter, 'submit' | 'userId'>,
    private readonly store: MiniAppStore<StoryState>,
    private readonly api: StoryApi,
  ) {}

  /**
   * Raises `visit` before `run` reads it, so late answers from the story before no longer count
   * while this one's do. A failure goes back to `picking` with the picks still there.
   */
  async startStory(
    selectedCharacterIds: string[],
    options: { genreTags?: string[]; linkedWechatConversation?: unknown; clientEventId?: string } = {},
  ): Promise<SignalAck> {
    const { genreTags = [], linkedWechatConversation, clientEventId } = options
    const payload = {
      selectedCharacterIds,
      ...(genreTags.length && { genreTags }),
      ...(linkedWechatConversation !== undefined && { linkedWechatConversation }),
    }
    const waiting = { status: 'waiting_scene' as const, sceneCandidates: [] }
    this.visit += 1
    return this.run(waiting, { status: 'picking' }, async (isHere) => {
      const ack = await this.send('create', payload, clientEventId)
      const storySessionId = ack.storySessionId || this.state.storySessionId
      // `status` is left out because a command may have been faster than the answer and moved it
      // to `scene_selecting` already.
      if (isHere())
        this.store.update({ storySessionId, loading: false, selectedTags: [], ...STORY_ROUND_RESET })
      return ack
    })
  }

  async commitStoryScene(
    storySessionId: string,
    sourceCandidateId: string | null,
    shortTitle: string,
    bodyText: string,
    source: 'npc_gen' | 'manual' = 'npc_gen',
    clientEventId?: string,
  ): Promise<SignalAck> {
    const chosen = sourceCandidateId ? { sourceCandidateId } : {}
    const payload = { storySessionId, ...chosen, shortTitle, bodyText, source }
    return this.run({}, {}, async (isHere) => {
      const ack = await this.send('scene.commit', payload, clientEventId)
      // The first round may have been faster than the answer.
      if (isHere() && this.state.status !== 'narrating') {
        // `loading` stays true: the scene is accepted, but its first round is awaited.
        this.store.update({ ...STORY_ROUND_RESET, loading: true, status: 'narrating', sceneCandidates: [] })
      }
      return ack
    })
  }

  async selectStoryOption(
    storySessionId: string,
    roundIndex: number,
    optionKey: string,
    extra: {
      optionText?: string
      sceneRecordId?: string
      clientChoiceId?: string
      clientEventId?: string
    } = {},
  ): Promise<SignalAck> {
    const { clientEventId, ...given } = extra
    const payload = { storySessionId, roundIndex, optionKey, ...given }
    // Read before sending. The id tells afterwards whether the next round has already arrived,
    // whose text the old body must not overwrite. If it has not, the body gets the chosen text in
    // `user-choice` tags and the options go.
    const { currentRoundId, currentAssistantBody } = this.state
    return this.run({}, {}, async (isHere) => {
      const ack = await this.send('round.option_select', payload, clientEventId)
      if (isHere() && this.state.currentRoundId === currentRoundId) {
        const choice = given.optionText ? `\n\n[user-choice]${given.optionText}[/user-choice]` : ''
        this.store.update({ currentAssistantBody: currentAssistantBody + choice, currentOptions: [] })
      }
      return ack
    })
  }

  async endStory(
    storySessionId: string,
    endReason = 'user_initiated',
    clientEventId?: string,
  ): Promise<SignalAck> {
    // Kept so that a failure puts the story back where it was. Meanwhile `ending` lets in neither
    // commands nor a silent refresh.
    const { status } = this.state
    return this.run({ status: 'ending' }, { status }, async (isHere) => {
      const ack = await this.send('end', { storySessionId, endReason }, clientEventId)
      const alreadyEnded = ack.alreadyEnded === true
      if (isHere()) this.store.update({ loading: false, status: 'ended', alreadyEnded })
      return ack
    })
  }

  async deleteCurrentRound(clientEventId?: string): Promise<SignalAck> {
    // `roundAction` throws before `run` starts, so a missing round rejects without touching
    // `loading` or `lastError`.
    const payload = this.roundAction('delete')
    return this.run({}, {}, async (isHere) => {
      const ack = await this.send('round_action', payload, clientEventId)
      if (isHere()) {
        // The round's id and index stay, so `regenerateCurrentRound` can still name the round that
        // was cleared.
        this.store.update({
          loading: false,
          currentAssistantBody: '',
          currentOptions: [],
          currentRoundCleared: true,
          currentIsEnding: false,
        })
      }
      return ack
    })
  }

  async regenerateCurrentRound(clientEventId?: string): Promise<SignalAck> {
    const payload = this.roundAction('regenerate')
    const { currentRoundCleared, currentOptions, currentGeneration } = this.state
    // Holds just what `writing` replaces, for a failure to restore. The old body stays while the
    // round is written again, and success leaves `loading` true.
    const before = { currentRoundCleared, currentOptions, currentGeneration }
    const writing = { currentRoundCleared: false, currentOptions: [], currentGeneration: WRITING }
    return this.run(writing, before, () => this.send('round_action', payload, clientEventId))
  }

  async retryGeneration(clientEventId?: string): Promise<SignalAck> {
    const { storySessionId, currentGeneration } = this.state
    if (!storySessionId) throw new Error('story_session_not_found')
    // While a retry runs the status is `running`, so a second call stops here and sends nothing.
    if (currentGeneration.status !== 'failed' || !currentGeneration.retryable) {
      throw new Error('generation_not_failed')
    }
    const writing = { currentGeneration: { ...currentGeneration, ...WRITING } }
    return this.run(writing, { currentGeneration }, () =>
      this.send('generation_retry', { storySessionId }, clientEventId),
    )
  }

  /** Who was picked and is no friend any more is picked no longer. */
  async loadCharacters(pool = 'friends'): Promise<StoryCharacterRow[]> {
    // Made before the request and asked after it. If the persona has changed, the answer is not
    // stored and the caller gets the characters now in the store.
    const isStillHere = isStillThem('persona')
    const characters = await this.api.fetchCharacters(this.signal.userId, pool)
    if (!isStillHere()) return this.state.characters
    const ids = characters.map(({ character_id }) => character_id)
    const selectedCharacterIds = this.state.selectedCharacterIds.filter((id) => ids.includes(id))
    this.store.update({ characters, selectedCharacterIds })
    return characters
  }

  async loadGenreTags(): Promise<StoryGenreTag[]> {
    const availableTags = await this.api.fetchGenreTags()
    this.store.update({ availableTags })
    return availableTags
  }

  /** Before the user begins to pick. */
  async prewarmPickingData(): Promise<void> {
    const { characters, availableTags } = this.state
    if (characters.length && availableTags.length) return
    const isStillHere = isStillThem('persona')
    // Fetches only the lists that are empty, both at the same time. If one request fails the call
    // rejects and neither list is stored.
    const [people, tags] = await Promise.all([
      characters.length ? characters : this.api.fetchCharacters(this.signal.userId),
      availableTags.length ? availableTags : this.api.fetchGenreTags(),
    ])
    if (isStillHere()) this.store.update({ characters: people, availableTags: tags })
  }

  loadSessions(query?: StorySessionsQuery): Promise<StorySessionSummary[]> {
    return this.api.fetchSessions(this.signal.userId, query)
  }

  loadSessionDetail(sessionId: string): Promise<StorySessionDetail> {
    return this.api.fetchSessionDetail(this.signal.userId, sessionId)
  }

  deleteSession(sessionId: string): Promise<void> {
    return this.api.deleteSession(this.signal.userId, sessionId)
  }

  async loadCandidates(sessionId: string): Promise<void> {
    const candidates = await this.api.fetchSceneCandidates(this.signal.userId, sessionId)
    if (candidates.length && this.state.storySessionId === sessionId) {
      this.store.update({ sceneCandidates: candidates, status: 'scene_selecting' })
    }
  }

  async resumeStory(sessionId: string): Promise<void> {
    this.visit += 1
    await this.run({ storySessionId: sessionId, sceneCandidates: [] }, {}, async (isHere) => {
      const progress = await this.fetchProgress(sessionId)
      // `progress` comes last so that its own `loading` wins: an awaited round keeps it true,
      // while `waiting_scene` brings none and gets false.
      if (isHere()) this.store.update({ loading: false, ...progress })
    })
  }

  /** Reads the story again without a sign of it. */
  async refreshCurrentSessionSilently(): Promise<void> {
    // Goes past `run`, so `loading` and `lastError` show nothing of the request, and a failure
    // reaches only the caller.
    const { storySessionId, status, currentRoundId } = this.state
    if (!storySessionId || !RUNNING.includes(status)) return
    const progress = await this.fetchProgress(storySessionId)
    const now = this.state
    // If a command brought another round during the fetch, the record may be older than the store
    // and is dropped.
    const isSame = now.storySessionId === storySessionId && now.currentRoundId === currentRoundId
    if (isSame && RUNNING.includes(now.status)) this.store.update(progress)
  }

  toggleCharacterSelection(id: string): void {
    this.store.update({ selectedCharacterIds: toggled(this.state.selectedCharacterIds, id) })
  }

  toggleTagSelection(name: string): void {
    this.store.update({ selectedTags: toggled(this.state.selectedTags, name) })
  }

  startPicking(): void {
    this.store.update({ status: 'picking', lastError: null, selectedCharacterIds: [], selectedTags: [] })
  }

  startHistory(): void {
    const { characters, availableTags } = this.state
    // Without this, the answer to a story still being created would write its id into the emptied
    // store.
    this.visit += 1
    this.store.update({ ...STORY_INITIAL_STATE, characters, availableTags })
  }

  private get state(): StoryState {
    return this.store.getState()
  }

  private async fetchProgress(sessionId: string): Promise<Partial<StoryState>> {
    const { userId } = this.signal
    const detail = await this.api.fetchSessionDetail(userId, sessionId)
    const isOpen = !detail.scene && detail.session.status !== 'ended'
    return storyProgress(detail, isOpen ? await this.api.fetchSceneCandidates(userId, sessionId) : [])
  }

  private roundAction(action: 'delete' | 'regenerate') {
    const { storySessionId, currentRoundId: roundId, currentRoundIndex: roundIndex } = this.state
    if (!storySessionId || !roundId || roundIndex < 1) throw new Error('story_round_not_found')
    return { action, storySessionId, roundId, roundIndex }
  }

  /**
   * Shows `during` while the work runs and `failed` when it fails. `isHere` tells whether the user has not
   * turned to another story meanwhile.
   */
  private async run<Answer>(
    during: Partial<StoryState>,
    failed: Partial<StoryState>,
    work: (isHere: () => boolean) => Promise<Answer>,
  ): Promise<Answer> {
    // Fixed when the work starts, which is why callers that change stories raise it beforehand.
    const { visit } = this
    const isHere = () => visit === this.visit
    this.store.update({ loading: true, lastError: null, ...during })
    try {
      // The `await` matters: returned without it, a rejected promise would pass by the `catch`
      // below.
      return await work(isHere)
    } catch (error) {
      const lastError = error instanceof Error ? error.message : String(error)
      // The error is thrown on even if the user has left; only the store is spared. After success,
      // `loading` is up to the work or a later command.
      if (isHere()) this.store.update({ ...failed, loading: false, lastError })
      throw error
    }
  }

  private send(kind: string, payload: object, clientEventId?: string): Promise<SignalAck> {
    const once = kind === 'create'
    return this.signal.submit(STORY_APP_ID, `story.${kind}`, payload, clientEventId, { once })
  }
}
