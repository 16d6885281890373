/*
 * Holds the Chinese wording for the server's error codes, with one table for each kind of account
 * change. textsFor turns a table and a general sentence into a function from a failure to a text,
 * the form in which useAccountRequest takes it.
 */
import { textsFor } from '@/account/auth/auth-error-texts'

/**
 * Codes that call for the same step from the user share a sentence, such as both daily limits or
 * both token codes.
 */
export const accountPhoneErrorText = textsFor(
  {
    phone_invalid: '请输入正确的手机号',
    phone_same_as_current: '新手机号与当前绑定相同',
    phone_already_bound: '该手机号已绑定其它账号',
    phone_not_bound: '请先绑定手机号',
    code_invalid: '验证码错误或已失效',
    code_expired: '验证码已过期，请重新获取',
    too_many_attempts: '验证码尝试次数过多，请重新获取',
    sms_recently_sent: '验证码刚刚已发送，请稍后再试',
    sms_daily_limit_exceeded: '今日验证码次数已达上限，请明天再试',
    sms_device_daily_limit_exceeded: '今日验证码次数已达上限，请明天再试',
    sms_rate_limited: '验证码请求过于频繁，请稍后再试',
    sms_send_failed: '验证码发送失败，请稍后再试',
    sms_check_failed: '验证码校验失败，请稍后再试',
    phone_verification_token_invalid: '手机号验证已失效，请重新验证',
    phone_verification_token_expired: '手机号验证已失效，请重新验证',
  },
  '操作失败，请稍后再试',
)

export const accountEmailErrorText = textsFor(
  {
    email_invalid: '邮箱格式不正确',
    email_same_as_current: '新邮箱与当前绑定相同',
    email_already_registered: '该邮箱已被其它账号使用',
    mail_send_failed: '发送验证邮件失败，请稍后再试',
    user_not_found: '账号不存在',
  },
  '操作失败，请稍后再试',
)

export const accountEmailUnbindErrorText = textsFor(
  { email_not_bound: '当前账号未绑定邮箱', user_not_found: '账号不存在' },
  '解绑失败，请稍后再试',
)

/**
 * The 8 characters named here are also checked in usePasswordChange before anything is sent;
 * change both together.
 */
export const accountPasswordErrorText = textsFor(
  {
    password_required: '请输入当前密码',
    invalid_credentials: '当前密码错误',
    password_too_short: '新密码太短，至少 8 位',
    password_too_weak: '新密码太弱，请混用字母与数字',
    password_too_long: '新密码过长',
    password_same_as_current: '新密码不能与当前密码相同',
    user_not_found: '账号不存在',
  },
  '修改失败，请稍后再试',
)

export const accountDeletionErrorText = textsFor({ user_not_found: '账号不存在' }, '注销失败，请稍后再试')
