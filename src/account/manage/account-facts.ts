/*
 * Derives from the user record what is bound and the lines that describe it; a null user counts as
 * having nothing.
 */
import type { MeUser } from '@/platform/me-record'

type Me = MeUser | null

export const hasEmail = (user: Me): boolean => Boolean(user?.email)
/**
 * The flag or a number on the record is enough by itself.
 */
export const hasPhone = (user: Me): boolean => user?.hasPhone === true || Boolean(user?.phone)

export function emailLine(user: Me): string {
  const { email, emailVerified, pendingEmail } = user ?? {}
  const bound = email ? email + (emailVerified ? '' : '（待激活）') : '未绑定'
  return pendingEmail ? `${bound}；待确认 ${pendingEmail}` : bound
}

export const phoneLine = (user: Me): string => user?.maskedPhone || '未绑定'
export const passwordLine = (user: Me): string => (user?.hasPassword ? '已设置' : '未设置（可在下方补设）')
