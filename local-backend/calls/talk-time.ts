import { CHAT_APP } from '../chat/delivery'
import type { Backend } from '../context'
import { batteryAssetsOf, spendBatteries, spendTalkTime } from '../battery/assets'
import { ApiFailure } from '../http'
import type { Call } from './records'

/** What a minute costs once the talk time is used up. */
export const BATTERIES_PER_MINUTE = 10

/** The bought talk time runs from now on; returns when it will be over, if there is any. */
export function startTalkTime(backend: Backend, call: Call): { durationDeadlineAt?: string } {
  stopTalkTime(backend, call)
  const { callDurationSeconds } = batteryAssetsOf(backend, call.userId).asset
  if (callDurationSeconds <= 0) return {}
  const since = Date.now()
  const deadline = since + callDurationSeconds * 1000
  call.talkingSince = since
  backend.later(callDurationSeconds * 1000, () => {
    if (call.talkingSince !== since || Date.now() < deadline - 100) return
    const payload = { voiceCallId: call.voiceCallId, reason: 'completed', source: 'duration_deadline' }
    backend.hub.command(call.userId, {
      appId: CHAT_APP,
      commandType: `${CHAT_APP}.voice_call_force_hangup`,
      payload,
    })
  })
  return { durationDeadlineAt: new Date(deadline).toISOString() }
}

export function stopTalkTime(backend: Backend, call: Call): void {
  if (call.talkingSince === null) return
  const seconds = Math.ceil((Date.now() - call.talkingSince) / 1000)
  spendTalkTime(backend, call.userId, seconds)
  call.talkingSince = null
  backend.state.changed()
}

/** Pays for the minute that begins, and says when there is nothing left to pay with. */
export function payMinute(backend: Backend, call: Call, minute: number): Record<string, unknown> {
  if (call.talkingSince !== null) return { prepaidThroughMinute: minute + 1 }
  const { asset } = batteryAssetsOf(backend, call.userId)
  if (asset.availableCoinBalance < BATTERIES_PER_MINUTE) {
    return { billingHalt: true, prepaidThroughMinute: minute }
  }
  spendBatteries(backend, call.userId, BATTERIES_PER_MINUTE, '语音通话')
  return { prepaidThroughMinute: minute + 1 }
}

export function payFirstMinute(backend: Backend, call: Call): void {
  if (payMinute(backend, call, 0).billingHalt) throw new ApiFailure(402, 'battery_insufficient', '电量不足')
}
