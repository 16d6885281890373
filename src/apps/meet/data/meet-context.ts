import type { MiniAppStore } from '@/core/app-store'
import { errorSentence } from '@/core/error-sentence'
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { SignalAck, SignalMode } from '@/core/gateway/signal-types'
import { isStillThem } from '@/core/session/forgetting'
import type { MeetApi } from './meet-api'
import type { MeetDeleteTracker } from './meet-delete-tracker'
import { NO_MEET_GENERATION, type MeetGenerationStatus } from './meet-records'
import { isLanguageGatePending, type MeetMessageRow } from './meet-rows'
import type { MeetState } from './meet-state'

export const MEET_APP_ID = 'jianmian'
export const MEET_PAGE_SIZE = 150
const BUSY = 'jianmian_generation_in_progress'

export type MeetSignal = Pick<SignalSubmitter, 'submit'> & Partial<Pick<SignalSubmitter, 'on'>>

/** What every part of the app's actions works with. */
export interface MeetContext {
  signal: MeetSignal
  store: MiniAppStore<MeetState>
  api: MeetApi
  deletes: MeetDeleteTracker
}

export function submitMeetSignal(
  { signal }: MeetContext,
  kind: string,
  payload: object,
  clientEventId?: string,
  mode: SignalMode = 'interactive',
): Promise<SignalAck> {
  const options = { mode, once: kind === 'session_create' }
  return signal.submit(MEET_APP_ID, `jianmian.${kind}`, payload, clientEventId, options)
}

/** For the user: the server's words where there are some, never a code. */
export function meetErrorText(error: unknown, fallback = '操作失败，请重试'): string {
  const isBusy = messageOf(error).includes(BUSY) || Object(error).code === BUSY
  return isBusy ? '角色正在行动，请稍后再发' : errorSentence(error, fallback)
}

export const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error))

/** Runs what the user waits for; the screens read its failure in the state. */
export async function whileLoading<T>({ store }: MeetContext, work: () => Promise<T>): Promise<T> {
  const isStillHere = isStillThem('persona')
  store.update({ loading: true, lastError: null })
  try {
    return await work()
  } catch (error) {
    if (isStillHere()) store.update({ loading: false, lastError: messageOf(error) })
    throw error
  }
}

export const emptyGeneration = (): MeetGenerationStatus => ({ ...NO_MEET_GENERATION })
export const runningGeneration = (): MeetGenerationStatus => ({ ...NO_MEET_GENERATION, status: 'running' })

/** Nobody is writing; only a line that the server still prepares keeps the user waiting. */
export function atRest(
  messages: readonly MeetMessageRow[],
): Pick<MeetState, 'currentGeneration' | 'waitingForNpc'> {
  return { currentGeneration: emptyGeneration(), waitingForNpc: messages.some(isLanguageGatePending) }
}

/** The session when it is the running one on the screen. */
export function activeSessionId({ store }: MeetContext): string | null {
  const { sessionId, status } = store.getState()
  return status === 'active' ? sessionId : null
}

export function requireSession({ store }: MeetContext): string {
  const { sessionId } = store.getState()
  if (!sessionId) throw new Error('no active session')
  return sessionId
}
