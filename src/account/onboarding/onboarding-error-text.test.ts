/*
 * Checks that known codes become advice, an empty or unknown one becomes the fallback, and
 * sentences already meant for the user pass unchanged.
 */
import { expect, it } from 'vitest'
import { onboardingCreateErrorText } from './onboarding-error-text'

it.each([
  ['', '创建失败，请稍后再试'],
  ['internal_error', '创建失败，请稍后再试'],
  ['400 worldbook_id_required_for_persona', '身份基础资料还没准备好，请稍后再试'],
  ['structured_profile_role_summary_too_long', '角色设定请控制在 800 字以内'],
  ['角色已创建，但头像未保存：图片上传失败，请重试', '角色已创建，但头像未保存：图片上传失败，请重试'],
  ['身份已创建，网络恢复后再点一次「进入」', '身份已创建，网络恢复后再点一次「进入」'],
])('"%s" reads "%s"', (message, text) => expect(onboardingCreateErrorText(message, 800)).toBe(text))
