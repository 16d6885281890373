/**
 * Reads the result of an opened mail link from the page's query and gives the title and message to
 * show for it. `emailLandingFrom` makes the info object, or null when the query holds no result,
 * and the text helpers work from that object.
 */
export interface EmailLandingInfo {
  kind: 'verified' | 'emailChanged' | 'emailError'
  /** Why it failed. */
  detail?: string
}

const TITLES: Record<EmailLandingInfo['kind'], string> = {
  verified: '邮箱验证成功',
  emailChanged: '邮箱换绑成功',
  emailError: '验证未完成',
}

const ERROR_TEXTS = new Map([
  ['token_invalid', '验证链接无效'],
  ['token_consumed', '验证链接已被使用'],
  ['token_expired', '验证链接已过期，请重新发起'],
  ['email_already_registered', '该邮箱已被其它账号使用'],
])

/** The result that the server wrote into the page's address after a mail's link was opened. */
export function emailLandingFrom(query: URLSearchParams): EmailLandingInfo | null {
  // Success is looked at first: verified=1 wins even when emailError is there too.
  if (query.get('verified') === '1') return { kind: 'verified' }
  if (query.get('emailChanged') === '1') return { kind: 'emailChanged' }
  const detail = query.get('emailError')
  return detail ? { kind: 'emailError', detail } : null
}

export const isEmailLandingSuccess = ({ kind }: EmailLandingInfo): boolean => kind !== 'emailError'

export const emailLandingTitle = ({ kind }: EmailLandingInfo): string => TITLES[kind]

export function emailLandingMessage({ kind, detail }: EmailLandingInfo): string {
  if (kind === 'verified') return '你的邮箱已经完成验证。请回到Corvane App 继续使用。'
  if (kind === 'emailChanged') return '新的绑定邮箱已经确认。请回到Corvane App 继续使用。'
  return emailVerificationErrorText(detail)
}

/**
 * Unknown codes, and a missing one, get the general text.
 */
export const emailVerificationErrorText = (detail = ''): string =>
  ERROR_TEXTS.get(detail) ?? '验证失败，请重试'
