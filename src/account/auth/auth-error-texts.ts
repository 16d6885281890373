/*
 * Turns whatever a failed request threw into a sentence for the user. Each form has its own table
 * from server code to text, and textsFor() makes a function of it. A known code wins; otherwise
 * errorSentence() gets the error's message together with the form's general sentence. The same
 * code may read differently from form to form, so a new code has to be added to each table that
 * can meet it.
 */
import { errorSentence } from '@/core/error-sentence'

/** The texts of one form for the server's refusals. What the table doesn't know speaks for itself, if it can. */
export function textsFor(texts: Record<string, string>, otherwise: string): (error: unknown) => string {
  // A Map knows only its own entries, whereas a plain object would also answer to a code such as
  // "constructor".
  const known = new Map(Object.entries(texts))
  return (error) => known.get(errorCode(error)) ?? errorSentence(errorMessage(error), otherwise)
}

export const errorCode = (error: unknown): string => textMember(error, 'code')
export const errorMessage = (error: unknown): string => textMember(error, 'message')

/**
 * Anything can be thrown, so null, plain strings and members that are not text all give an empty
 * string: { code: 400 } counts as having no code.
 */
function textMember(error: unknown, name: 'code' | 'message'): string {
  const value: unknown = typeof error === 'object' && error !== null ? Reflect.get(error, name) : undefined
  return typeof value === 'string' ? value : ''
}

/**
 * Several codes share a sentence where the user can do nothing different about them, as with the
 * two daily limits.
 */
export const phoneLoginErrorText = textsFor(
  {
    phone_invalid: '请输入正确的手机号',
    code_invalid: '验证码错误',
    code_expired: '验证码已过期，请重新获取',
    too_many_attempts: '验证码尝试次数过多，请重新获取',
    sms_recently_sent: '验证码刚刚已发送，请稍后再试',
    sms_daily_limit_exceeded: '今日验证码次数已达上限，请明天再试',
    sms_device_daily_limit_exceeded: '今日验证码次数已达上限，请明天再试',
    sms_rate_limited: '验证码请求过于频繁，请稍后再试',
    sms_config_missing: '验证码发送失败，请稍后再试',
    sms_send_failed: '验证码发送失败，请稍后再试',
    sms_check_failed: '验证码校验失败，请稍后再试',
    device_id_required: '设备标识缺失，请重启 App 后重试',
  },
  '手机号登录失败，请稍后再试',
)

/**
 * Looked up with the code that use-apple-login.ts picks, which may come from the error's message.
 * The four token and nonce codes read alike.
 */
export const appleLoginErrorText = textsFor(
  {
    apple_auth_unavailable: '当前设备暂不支持 Apple 登录',
    apple_auth_cancelled: '已取消 Apple 登录',
    apple_auth_failed: 'Apple 登录失败，请稍后再试',
    apple_auth_in_progress: '正在登录，请稍候',
    apple_login_interrupted: '登录已中断，请重试',
    apple_identity_token_required: 'Apple 登录凭据无效，请重试',
    apple_identity_token_invalid: 'Apple 登录凭据无效，请重试',
    apple_nonce_required: 'Apple 登录凭据无效，请重试',
    apple_nonce_invalid: 'Apple 登录凭据无效，请重试',
    device_id_required: '设备标识缺失，请重启 App 后重试',
    request_timeout: '登录请求超时，请重试',
    apple_login_unreachable: '网络异常，请稍后再试',
    auth_response_invalid: '登录响应异常，请稍后再试',
  },
  'Apple 登录失败，请稍后再试',
)

/**
 * Here and in the next two tables a missing device id asks for a page refresh, while the phone and
 * Apple forms ask for a restart of the app.
 */
export const emailLoginErrorText = textsFor(
  {
    email_invalid: '请输入正确的邮箱',
    code_invalid: '验证码错误',
    code_expired: '验证码已过期，请重新获取',
    device_id_required: '设备标识缺失，请刷新后重试',
  },
  '登录失败，请稍后再试',
)

/**
 * Wrong credentials get one sentence that does not tell which half was wrong. An address not yet
 * activated is pointed to the login by code, which verifies it on the way.
 */
export const passwordLoginErrorText = textsFor(
  {
    identifier_required: '请输入用户名或邮箱',
    identifier_invalid: '用户名或邮箱格式不正确',
    password_required: '请输入密码',
    invalid_credentials: '用户名 / 邮箱或密码错误',
    email_not_verified: '该邮箱尚未激活；可切换到“邮箱验证码登录”直接验证并进入',
    user_deleted: '该账号已注销',
    device_id_required: '设备标识缺失，请刷新后重试',
  },
  '登录失败，请稍后再试',
)

export const registerErrorText = textsFor(
  {
    username_taken: '该用户名已被占用',
    email_already_registered: '该邮箱已注册',
    username_invalid: '用户名格式不正确',
    password_too_short: '密码太短，至少 8 位',
    password_too_weak: '密码太弱，请混用字母与数字',
    email_invalid: '邮箱格式不正确',
    device_id_required: '设备标识缺失，请刷新后重试',
  },
  '注册失败，请稍后再试',
)

/**
 * Each state of the link has its own sentence, though all three lead to a new request.
 */
export const resetPasswordErrorText = textsFor(
  {
    token_invalid: '重置链接无效，请重新申请',
    token_consumed: '重置链接已被使用；如需再次重置请重新申请',
    token_expired: '重置链接已过期，请重新申请',
    password_too_short: '密码太短，至少 8 位',
    password_too_weak: '密码太弱，请混用字母与数字',
    password_too_long: '密码过长',
  },
  '重置失败，请稍后再试',
)
