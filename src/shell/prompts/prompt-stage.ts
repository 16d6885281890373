import { computed, onScopeDispose, ref, shallowRef, type ComputedRef } from 'vue'
import { meUser } from '@/platform/me-record'
import { appLifecycleActive } from '../root/app-activity'
import { appPhase } from '../root/app-phase'
import type { PromptTexts } from './remote-config'

export interface OpsNotice extends PromptTexts {
  noticeId: string
}

export interface ReleaseNote {
  id: string
  title: string
  body: string
}

/** The prompts that are on the screen now; each waits for some of the others. */
export const shownPrompts = {
  usage: shallowRef<PromptTexts | null>(null),
  opsNotice: shallowRef<OpsNotice | null>(null),
  dailyCharging: ref(false),
  releaseNote: shallowRef<ReleaseNote | null>(null),
}

/** What every prompt waits for, beside a user who has the phone in front of them. */
export interface PromptStage {
  /** The home screen of another persona is being fetched. */
  isActivationLoading: () => boolean
  isYouthDisclosureVisible: () => boolean
  /** The disclosure is still to come, and speaks first. */
  isYouthDisclosureAwaited: () => Promise<boolean>
}

export const promptUserId = (): string => meUser.value?.id ?? ''

/** The signed-in user who has a settled phone in front of them, '' when there is none. */
export function usePromptAudience({ isActivationLoading }: PromptStage): ComputedRef<string> {
  return computed(() => {
    const isReady = appPhase.value === 'ready' && !isActivationLoading() && appLifecycleActive.value
    return isReady ? promptUserId() : ''
  })
}

/** A timer that ends with its component, and when it is set again. */
export function usePromptTimer(ms: number) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const clear = () => clearTimeout(timer)
  onScopeDispose(clear)
  return {
    clear,
    set<Given extends unknown[]>(work: (...given: Given) => unknown, ...given: Given): void {
      clear()
      timer = setTimeout(() => void work(...given), ms)
    },
  }
}
