import { createMeRequest } from './me-request'

export interface EmergencyContact {
  name: string
  phone: string
  relationship: string | null
}

export const emergencyContactRequest = createMeRequest('emergency_contact')

/** Answers with the new me record in `user`, as the server wrote it. */
export function saveEmergencyContact({
  name,
  phone,
  relationship,
}: EmergencyContact): Promise<{ user?: unknown }> {
  return emergencyContactRequest('/v1/me/emergency-contact', {
    method: 'PUT',
    body: { name, phone, relationship },
  })
}

export function deleteEmergencyContact(): Promise<{ user?: unknown }> {
  return emergencyContactRequest('/v1/me/emergency-contact', { method: 'DELETE' })
}

/** The whole number; the me record only has a masked one. */
export async function fetchEmergencyContactDialPhone(): Promise<{ phone: string }> {
  const { phone } = await emergencyContactRequest('/v1/me/emergency-contact/dial-phone')
  return { phone: typeof phone === 'string' ? phone : '' }
}

/** Opens the phone's dialler; false when the text holds no digit. */
export function dialPhoneNumber(phone: string): boolean {
  const digits = phone.replace(/\D/g, '')
  if (digits) location.href = `tel:${digits}`
  return digits !== ''
}
