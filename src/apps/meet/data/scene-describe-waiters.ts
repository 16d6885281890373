/*
 * Joins a description request to the command that later brings its result, by request id. A waiter
 * sits in a map shared by the whole module until a result, a cancellation, a timeout or a newer
 * waiter with its id removes it.
 */
import { codedError } from '@/core/gateway/coded-error'
import { textOf, trimmedText } from '@/platform/read-values'
import { readDescribeResult, type MeetSceneDescribeResult } from './meet-records'

export const SCENE_IMAGE_DESCRIBE_TIMEOUT_MS = 120_000

interface Waiter {
  resolve(result: MeetSceneDescribeResult): void
  reject(error: Error): void
  timer: ReturnType<typeof setTimeout>
}

const waiters = new Map<string, Waiter>()

/**
 * Each ending passes through here, and removal comes before settling, so a waiter is settled once
 * at most and its timer can't strike afterwards.
 */
function take(requestId: string): Waiter | undefined {
  const waiter = waiters.get(requestId)
  clearTimeout(waiter?.timer)
  waiters.delete(requestId)
  return waiter
}

/** The description that a command will bring. */
export function awaitSceneImageDescribe(
  requestId: string,
  timeoutMs = SCENE_IMAGE_DESCRIBE_TIMEOUT_MS,
): Promise<MeetSceneDescribeResult> {
  const id = requestId.trim()
  if (!id) return Promise.reject(new Error('scene_image_describe_request_id_required'))
  // An earlier waiter under this id must go first; otherwise its timer would later remove the new
  // one.
  take(id)?.reject(codedError('scene_image_describe_superseded'))
  const promise = new Promise<MeetSceneDescribeResult>((resolve, reject) => {
    const timer = setTimeout(() => take(id)?.reject(codedError('scene_image_describe_timeout')), timeoutMs)
    waiters.set(id, { resolve, reject, timer })
  })
  // Whoever gave up waiting need not hear how it ended.
  promise.catch(() => undefined)
  return promise
}

export function cancelSceneImageDescribeWaiter(requestId: string): void {
  take(requestId.trim())?.reject(codedError('scene_image_describe_cancelled'))
}

/** False when nobody waits for it. */
export function settleSceneImageDescribe(payload: Record<string, unknown>): boolean {
  // The waiter is taken before the payload is judged, so even an unknown status or an empty result
  // ends the wait with an error.
  const waiter = take(trimmedText(payload.requestId))
  if (!waiter) return false
  const result = readDescribeResult(payload)
  if (payload.status === 'failed') {
    const code = textOf(payload.error).trim() || 'scene_image_describe_failed'
    // Travels on the error object, and only a literal true counts.
    const batteryCompensated = payload.batteryCompensated === true
    waiter.reject(Object.assign(codedError(code), { batteryCompensated }))
  } else if (payload.status !== 'completed') waiter.reject(codedError('scene_image_describe_bad_status'))
  else if (!result) waiter.reject(codedError('scene_image_describe_empty'))
  else waiter.resolve(result)
  return true
}
