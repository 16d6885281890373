let held = false
const listeners = new Set<(held: boolean) => void>()

/** While a call goes on with the screen away, the user still counts as being here. */
export function setVoiceCallEngagementHold(on: boolean): void {
  const next = on === true
  if (next === held) return
  held = next
  for (const listener of listeners) listener(held)
}

export function isVoiceCallEngagementHeld(): boolean {
  return held
}

export function onVoiceCallEngagementHoldChange(listener: (held: boolean) => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}
