/*
 * Sends the links that prove an email address and handles their opening. The token comes from
 * entitle and is spent by redeem, and the address it carries becomes the verified one. The browser
 * ends on the app page either way, with the outcome in the query.
 */
import type { Context } from 'hono'
import type { Backend } from '../context'
import { ApiFailure, type RequestEnv } from '../http'
import { deliver } from './delivery'
import { entitle, redeem, revokeEntitlements } from './links'
import { changeUser, findByEmail } from './users'

/** The path under which the server delivers the page. */
const PAGE = '/app/'
export const EMAIL_LINK_PATH = '/v1/auth/email-link'

type RequestContext = Context<RequestEnv>

export const pageAddress = (context: RequestContext, path: string): string =>
  new URL(PAGE + path, context.req.url).href

export function sendEmailLink(
  backend: Backend,
  context: RequestContext,
  given: { kind: 'verify-email' | 'change-email'; userId: string; subject: string },
): string {
  // Gives no lifetime, so the link holds for entitle's default of one day.
  const link = new URL(`${EMAIL_LINK_PATH}?token=${entitle(backend, given)}`, context.req.url).href
  deliver(given.subject, `请点击链接验证邮箱 ${link}`)
  return link
}

/** Somebody opened the link of a mail: does what it stands for and sends the browser to the result page. */
export function openEmailLink(backend: Backend, context: RequestContext): Response {
  try {
    const token = context.req.query('token') ?? ''
    const { kind, userId, subject } = redeem(backend, token, ['verify-email', 'change-email'])
    // Checked again on opening, because another account may have taken the address since the mail
    // went out.
    const owner = findByEmail(backend, subject)
    if (owner && owner.id !== userId) throw new ApiFailure(409, 'email_already_registered')
    changeUser(backend, userId, { email: subject, emailVerified: true, pendingEmail: null })
    revokeEntitlements(backend, userId, ['verify-email', 'change-email', 'reset-password'])
    return context.redirect(pageAddress(context, kind === 'verify-email' ? '?verified=1' : '?emailChanged=1'))
  } catch (error) {
    if (!(error instanceof ApiFailure)) throw error
    // A person opened this in a browser, so a refusal becomes a parameter for the page, for
    // example ?emailError=token_expired.
    return context.redirect(pageAddress(context, `?emailError=${error.code}`))
  }
}
