/*
 * Checks and labels what a user enters about an emergency contact. Relationship values of unknown
 * origin are looked up in one fixed list, which also gives the type its members. Names and phone
 * numbers are compared without their blanks, and `validateEmergencyContactInput` reports the first
 * problem it finds.
 */
import { isMainlandMobile } from '@/account/auth/phone-digits'
import type { EmergencyContact } from '@/account/data/emergency-contact-api'
import type { MeUser } from '@/platform/me-record'

export const EMERGENCY_CONTACT_RELATIONSHIPS = [
  { value: 'parent', label: '父母' },
  { value: 'spouse', label: '配偶' },
  { value: 'child', label: '子女' },
  { value: 'friend', label: '朋友' },
  { value: 'other', label: '其他' },
] as const

export type EmergencyContactRelationship = (typeof EMERGENCY_CONTACT_RELATIONSHIPS)[number]['value']

/**
 * Takes `unknown` and compares strictly, so null or an unlisted value finds nothing; the label
 * then becomes a dash and the normalized value null.
 */
const relationshipOf = (value: unknown) =>
  EMERGENCY_CONTACT_RELATIONSHIPS.find((relationship) => relationship.value === value)

export const relationshipLabel = (value: unknown): string => relationshipOf(value)?.label ?? '—'

export const normalizeRelationship = (value: unknown): EmergencyContactRelationship | null =>
  relationshipOf(value)?.value ?? null

/** The eleven digits of a number written in any of the usual ways; empty for anything else. */
export function normalizeMainlandMobile(text: string): string {
  // Blanks and hyphens go first so that the prefix is at the very start: ` +86 130-0000-0000`
  // becomes `+8613000000000`, then `13000000000`.
  const digits = text.replace(/[\s-]/g, '').replace(/^\+86/, '')
  return isMainlandMobile(digits) ? digits : ''
}

/** A person's name, without regard to blanks in it. */
export function isPersonName(text: string): boolean {
  // `欧阳 安娜` counts as 4; the inner blank is ignored.
  const { length } = text.replace(/\s/g, '')
  return length >= 2 && length <= 30
}

export type InputCheck = { ok: true } | { ok: false; message: string }

export function validateEmergencyContactInput({ name, phone }: EmergencyContact): InputCheck {
  // The name comes first, so with both fields wrong only its message is returned.
  if (!isPersonName(name)) return { ok: false, message: '请输入正确的姓名' }
  if (!normalizeMainlandMobile(phone)) return { ok: false, message: '请输入正确的手机号' }
  return { ok: true }
}

export const emergencyContactStatusLabel = (user: MeUser | null): string =>
  user?.emergencyContactConfigured ? '已填写' : '未填写'
