/*
 * Builds the user record that admit and the account changes send to the phone. It joins the stored
 * user with the active persona and turns hashes and optional details into flags, masked texts or
 * null.
 */
import type { Backend } from '../context'
import { activePersonaOf } from '../domains/characters'
import { userOf } from './users'

/** The user's own record as the phone reads it: hashes stay here, people's names and numbers are masked. */
export function meRecordOf(backend: Backend, userId: string) {
  const user = userOf(backend, userId)
  // There may be no active persona; the activeMask fields are then null.
  const persona = activePersonaOf(backend, userId)
  // Both are null until the user has given them. The flags realNameVerified and
  // emergencyContactConfigured come from that, and the fields derived from them fall back to null,
  // or to false for realNameIsAdult.
  const { realName, emergencyContact } = user
  return {
    id: user.id,
    displayName: user.displayName,
    username: user.username,
    email: user.email,
    phone: user.phone,
    maskedPhone: user.phone && maskPhone(user.phone),
    hasPhone: user.phone !== null,
    hasAppleLogin: user.appleAccount !== null,
    emailVerified: user.emailVerified,
    hasPassword: user.passwordHash !== null,
    pendingEmail: user.pendingEmail,
    isStaff: false,
    createdAt: user.createdAt,
    updatedAt: user.updatedAt,
    activeMaskCharacterId: persona?.id ?? null,
    activeMaskVirtualAccountId: persona?.virtualAccountId ?? null,
    activeMaskDisplayName: persona?.displayName ?? null,
    activeMaskAvatarUrl: persona?.avatarUrl || null,
    inferenceRoute: user.inferenceRoute,
    cloudInferenceProfileId: user.cloudInferenceProfileId ?? null,
    uiPrefs: user.uiPrefs,
    autoReply: user.autoReply,
    wechatReplyDelayMode: user.wechatReplyDelayMode,
    autoTranslate: user.autoTranslate,
    realNameVerified: realName !== null,
    realNameCertType: realName?.certType ?? null,
    realNameMasked: realName?.nameMasked ?? null,
    idNumberTail: realName?.idNumberTail ?? null,
    realNameVerifiedAt: realName?.verifiedAt ?? null,
    realNameIsAdult: realName?.isAdult ?? false,
    youthDisclosureAdultAckAt: user.youthDisclosureAdultAckAt,
    aiExplicitMarkAckAt: user.aiExplicitMarkAckAt,
    suspectedMinorAt: user.suspectedMinorAt,
    emergencyContactConfigured: emergencyContact !== null,
    emergencyContactNameMasked: emergencyContact && maskName(emergencyContact.name),
    emergencyContactPhoneMasked: emergencyContact && maskPhone(emergencyContact.phone),
    emergencyContactRelationship: emergencyContact?.relationship ?? null,
  }
}

/**
 * Keeps the first three and last four characters: 12345678901 becomes 123****8901. There are four
 * stars whatever the length.
 */
export const maskPhone = (phone: string): string => `${phone.slice(0, 3)}****${phone.slice(-4)}`

export function maskName(name: string): string {
  // Spreading a string goes by code point, so a rare character made of two UTF-16 units stays
  // whole. An empty name gives an empty text.
  const [first = '', ...rest] = name
  // At most three stars, so a long name doesn't show its length: Li becomes L*, Alexander becomes
  // A***.
  return first + '*'.repeat(Math.min(rest.length, 3))
}
