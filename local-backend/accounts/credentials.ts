/*
 * Reads credentials from request bodies, returning a checked value or throwing an ApiFailure with
 * a message for the user.
 */
import { ApiFailure, text } from '../http'

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/
/**
 * Has no @, so no text can be both a username and an email address; log-in relies on that to
 * choose its lookup.
 */
const USERNAME = /^[\p{L}\p{N}._-]{2,32}$/u

export const isEmail = (value: string): boolean => value.length <= 254 && EMAIL.test(value)
export const isUsername = (value: string): boolean => USERNAME.test(value)

export function readEmail(value: unknown): string {
  const email = text(value).toLowerCase()
  if (!isEmail(email)) throw new ApiFailure(400, 'email_invalid', '邮箱格式不正确')
  return email
}

export function readNewPassword(value: unknown): string {
  const password = typeof value === 'string' ? value : ''
  if (password.length < 8) throw new ApiFailure(400, 'password_too_short', '密码太短，至少 8 位')
  if (password.length > 128) throw new ApiFailure(400, 'password_too_long', '密码过长')
  // Letters of any script count, but only the digits 0 to 9: 密码123456, eight characters long,
  // passes.
  if (!/\p{L}/u.test(password) || !/\d/.test(password)) {
    throw new ApiFailure(400, 'password_too_weak', '密码太弱，请混用字母与数字')
  }
  return password
}

export function readDeviceId(value: unknown): string {
  const deviceId = text(value)
  if (!deviceId) throw new ApiFailure(400, 'device_id_required', '设备标识缺失，请刷新后重试')
  return deviceId
}
