import type { InjectionKey } from 'vue'
import { isStillThem } from '@/core/session/forgetting'
import { callOutcome } from '@/platform/call-outcome'

/** Shows the pages that make a photo; null where there are none. */
export const PORTRAIT_GENERATE_OPEN: InjectionKey<(() => void) | null> = Symbol(
  'writer-portrait-generate-open',
)

export type PortraitPage = 'generate' | 'records' | 'lens'

export const WRITER_PORTRAIT_PRESENCE_INTERVAL_MS = 10_000
const RETRY_MS = 2000
const LONGEST_RETRY_MS = 60_000

export type Sleep = (ms: number) => Promise<void>
const wait: Sleep = (ms) => new Promise((resolve) => setTimeout(resolve, ms))

/** Pauses that grow; false once there is nobody left to speak for, or the server has said no. */
function createRetry(sleep: Sleep): (error: unknown) => Promise<boolean> {
  const isSignedIn = isStillThem('user')
  let pause = RETRY_MS
  return async (error) => {
    if (callOutcome(error) === 'refused') return false
    await sleep(pause)
    pause = Math.min(2 * pause, LONGEST_RETRY_MS)
    return isSignedIn()
  }
}

/** On these the user sees how a photo is getting on. */
export const isWriterPortraitOverlayPage = (page: PortraitPage | undefined): boolean =>
  page === 'generate' || page === 'records'

export const pushPortraitPage = (stack: readonly PortraitPage[], page: PortraitPage): PortraitPage[] => [
  ...stack,
  page,
]
export const popPortraitPage = (stack: readonly PortraitPage[]): PortraitPage[] => stack.slice(0, -1)

type SendPresence = (open: boolean, seq: number) => Promise<{ applied: boolean; seq: number }>

/** Tells the server whether the pages are open. The numbers let it put the messages in order. */
export function createWriterPortraitPresenceSync(send: SendPresence, sleep = wait) {
  let lastSeq = 0
  let latest = 0
  let isRetired = false

  async function sync(open: boolean): Promise<void> {
    if (isRetired) return
    const mine = (latest += 1)
    let seq = (lastSeq += 1)
    const mayRetry = createRetry(sleep)
    while (mine === latest) {
      try {
        const answer = await send(open, seq)
        if (mine !== latest || answer.applied) return
        if (!Number.isSafeInteger(answer.seq) || answer.seq < seq) return
        // Another device or an earlier run of the app was further on.
        lastSeq = Math.max(lastSeq, answer.seq)
        if (isRetired) return
        seq = lastSeq += 1
      } catch (error) {
        if (mine !== latest || !(await mayRetry(error))) return
      }
    }
  }

  return { sync, retire: (): void => void (isRetired = true) }
}

const seen = new Set<string>()

/** Told once per photo, and again until the server has heard it. */
export async function ackWriterPortraitSeenOnce(
  jobId: string,
  send: (jobId: string) => Promise<unknown>,
  sleep = wait,
): Promise<void> {
  const id = jobId.trim()
  if (!id || seen.has(id)) return
  seen.add(id)
  const mayRetry = createRetry(sleep)
  for (;;) {
    try {
      await send(id)
      return
    } catch (error) {
      if (!(await mayRetry(error))) return
    }
  }
}

/** A photo that was made, as one page hands it to another. */
export interface WriterPortraitPhotoRef {
  jobId: string
  url: string
  objectKey: string
}
