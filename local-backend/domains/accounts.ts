/*
 * Joins several account parts, built from the same backend, into one domain with a single list of
 * open entries and one routes and control hook. Separately, it hands out a user's two reply
 * settings without exposing the rest of the record.
 */
import type { Backend, CreateDomain } from '../context'
import { accountChanges } from '../accounts/account-changes'
import { appleLogIn } from '../accounts/apple-log-in'
import { logIn } from '../accounts/log-in'
import { me } from '../accounts/me'
import { passwordReset } from '../accounts/password-reset'
import { safety } from '../accounts/safety'
import { userOf, type ReplyDelayMode } from '../accounts/users'

interface ReplyPreferences {
  autoReply: boolean
  wechatReplyDelayMode: ReplyDelayMode
}

export function replyPreferencesOf(backend: Backend, userId: string): ReplyPreferences {
  const { autoReply, wechatReplyDelayMode } = userOf(backend, userId)
  return { autoReply, wechatReplyDelayMode }
}

/** Users: how they come in, what they may change about themselves, and what protects them. */
export const accounts: CreateDomain = (backend) => {
  const parts = [logIn, appleLogIn, passwordReset, me, accountChanges, safety].map((create) =>
    create(backend),
  )
  // A part may leave out open, routes or control and then simply adds nothing; registration
  // follows the list order above.
  return {
    open: parts.flatMap((part) => part.open ?? []),
    routes: (app) => parts.forEach((part) => part.routes?.(app)),
    control: (app) => parts.forEach((part) => part.control?.(app)),
  }
}
