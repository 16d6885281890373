import { computed, ref, shallowRef, type ComputedRef, type Ref } from 'vue'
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

/** What every prompt waits for before it may speak up. */
export interface PromptStage {
  hasPresentedAppSurface: Readonly<Ref<boolean>>
  appActivationLoading: Readonly<Ref<boolean>>
  isYouthDisclosureVisible: () => boolean
  /** The disclosure is still to come, and speaks first. */
  isYouthDisclosureAwaited: (userId: string) => Promise<boolean>
}

export const promptUserId = (): string => meUser.value?.id ?? ''

/** The signed-in user who has a settled phone in front of them, '' when there is none. */
export function usePromptAudience(stage: PromptStage): ComputedRef<string> {
  return computed(() => {
    const isReady =
      appPhase.value === 'ready' &&
      stage.hasPresentedAppSurface.value &&
      !stage.appActivationLoading.value &&
      appLifecycleActive.value
    return isReady ? promptUserId() : ''
  })
}
