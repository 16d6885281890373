const CODE = /^[a-z][\w:-]*$/i

/** What a failure of the phone's speech input is called; '' when it has no name. */
export function speechPluginErrorCode(error: unknown): string {
  if (!(error instanceof Error)) {
    const text = String(error ?? '').trim()
    return CODE.test(text) ? text : ''
  }
  const { name, message } = error
  if (name && name !== 'Error') return name
  return CODE.test(message.trim()) ? message.trim() : name
}

/** The installed phone app is older than the function. */
export function isPluginNotImplementedError(error: unknown): boolean {
  const { name = '', message = '' } = Object(error) as { name?: unknown; message?: unknown }
  return /not implemented|unimplemented/i.test(`${name} ${message}`)
}
