import { firstBlockedText, type SensitiveContext } from './classify-sensitive-input'
import { profileTexts, recordTexts, type ProfileText } from './profile-texts'
import { reportSensitiveInputHit } from './report-sensitive-input-hit'

export const SAVE_BLOCKED_MESSAGE = '内容包含敏感词，请修改后再保存'
export const SEND_BLOCKED_MESSAGE = '内容包含敏感词，请修改后再发送'

/** Throws `message` when one of the texts may not leave the phone. */
export function assertNoBlockedText(
  texts: readonly string[],
  message = SAVE_BLOCKED_MESSAGE,
  context: SensitiveContext = 'save',
): void {
  const text = firstBlockedText(texts, context)
  if (text === null) return
  reportSensitiveInputHit({ hitType: 'block', context, text })
  // It never left the phone, so nothing can have come of it.
  throw Object.assign(new Error(message), { outcome: 'refused' as const })
}

/** Editors then offer to take the words out, in place of an error line. */
export function isSensitiveSaveError(error: unknown): boolean {
  return error instanceof Error && error.message === SAVE_BLOCKED_MESSAGE
}

export function assertTextsSavable(...texts: string[]): void {
  assertNoBlockedText(texts)
}

export function assertTextsSendable(...texts: string[]): void {
  assertNoBlockedText(texts, SEND_BLOCKED_MESSAGE, 'send')
}

export function assertCharacterProfileSavable(profile: ProfileText): void {
  assertNoBlockedText(profileTexts(profile))
}

export function assertMemoryPointSavable(contentZh = '', tag: string | null = ''): void {
  assertNoBlockedText([contentZh, tag ?? ''])
}

export function assertWorldbookSavable(name = '', description: string | null = ''): void {
  assertNoBlockedText([name, description ?? ''])
}

export function assertWorldbookEntrySavable(title = '', content = ''): void {
  assertNoBlockedText([title, content])
}

export function assertStickerTextsSavable(packTitle: string, semanticTexts: readonly string[]): void {
  assertNoBlockedText([packTitle, ...semanticTexts])
}

export function assertPrefValuesSavable(values: object): void {
  assertNoBlockedText(Object.values(values).filter((value) => typeof value === 'string'))
}

/** For requests in which a person describes what an AI shall write. */
export function assertRecordSavable(record: object): void {
  assertNoBlockedText(recordTexts(record))
}
