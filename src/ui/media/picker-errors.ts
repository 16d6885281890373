const REFUSED =
  /denied access|permission was denied|permissions? not granted|permission denied|not authorized to|restricted access|^restricted\b|usage description|info\.plist|privacy.*description|grant.*permission|required permission/i
const CANCELLED = /cancel|dismissed without|no item selected|picker.*closed/i
const MEDIA_PICKER_CANCELLED = /cancel|dismissed|no item selected/i

/** What a plugin says when it fails: an error, an object like one, or anything else. */
export function pluginErrorText(error: unknown): string {
  const { message } = Object(error) as { message?: unknown }
  if (typeof message === 'string') return message
  try {
    return JSON.stringify(error) ?? String(error)
  } catch {
    return String(error)
  }
}

/** The user closed the picker. A refused permission is something else, even if its text says "cancel". */
export function isPickerCancelError(error: unknown): boolean {
  const text = pluginErrorText(error)
  return CANCELLED.test(text) && !REFUSED.test(text)
}

export function isMediaPickerCancelError(error: unknown): boolean {
  return MEDIA_PICKER_CANCELLED.test(pluginErrorText(error))
}
