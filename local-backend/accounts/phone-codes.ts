/*
 * Checks mainland mobile numbers and sends them codes within three limits: a pause and a daily
 * count for the number, and a daily count for the sender. A request has to pass all three before
 * any is counted, and only then is a code issued and delivered.
 */
import type { Backend } from '../context'
import { ApiFailure, text } from '../http'
import { issueCode } from './codes'
import { deliver } from './delivery'
import { countTry, isLimitReached, type Limit } from './limits'

const DAY_MS = 24 * 60 * 60_000
const PAUSE: Limit = { times: 1, withinMs: 60_000 }
const PER_PHONE: Limit = { times: 10, withinMs: DAY_MS }
const PER_DEVICE: Limit = { times: 30, withinMs: DAY_MS }

export function readPhone(value: unknown): string {
  const phone = text(value)
  if (!/^1[3-9]\d{9}$/.test(phone)) throw new ApiFailure(400, 'phone_invalid', '请输入正确的手机号')
  return phone
}

interface PhoneCodeRequest {
  /**
   * Eleven digits without a country code, as readPhone returns it; `+86` is put in front on
   * delivery.
   */
  phone: string
  /** Where the request comes from: a device, or a signed-in user. */
  sender: string
  key: string
}

export async function sendPhoneCode(
  backend: Backend,
  { phone, sender, key }: PhoneCodeRequest,
): Promise<string> {
  const limits: [string, Limit, string, string][] = [
    [`sms-pause:${phone}`, PAUSE, 'sms_recently_sent', '验证码刚刚已发送，请稍后再试'],
    [`sms-phone:${phone}`, PER_PHONE, 'sms_daily_limit_exceeded', '今日验证码次数已达上限，请明天再试'],
    [
      `sms-sender:${sender}`,
      PER_DEVICE,
      'sms_device_daily_limit_exceeded',
      '今日验证码次数已达上限，请明天再试',
    ],
  ]
  // The order decides which error is reported: within a minute of the last code it is the pause,
  // even if the daily limit is reached too.
  for (const [name, limit, code, message] of limits) {
    if (isLimitReached(backend, name, limit)) throw new ApiFailure(429, code, message)
  }
  // A loop of its own, so that a request refused by a later limit isn't counted against an earlier
  // one.
  for (const [name, limit] of limits) countTry(backend, name, limit)
  const code = await issueCode(backend, key)
  deliver(`+86 ${phone}`, `验证码 ${code}`)
  return code
}
