/** Photos made by an AI say so until the user has taken that duty over. */
export function shouldShowAiMark(
  explicitAi: boolean,
  aiExplicitMarkAckAt: string | null | undefined,
): boolean {
  return explicitAi && !aiExplicitMarkAckAt
}

/** Whether the saved photo carries the mark; nothing for photos that no AI made. */
export function explicitMarkForSave(
  explicitAi: boolean,
  aiExplicitMarkAckAt: string | null | undefined,
): boolean | undefined {
  return explicitAi ? !aiExplicitMarkAckAt : undefined
}
