import { friendlyErrorText, isForPeople } from './error-texts'

/** The failure's own words where they are meant for people; never an address, a code or a line of English. */
export function errorSentence(error: unknown, fallback = '操作失败，请重试'): string {
  const message = (error instanceof Error ? error.message : String(error ?? '')).trim()
  // "保存失败：HTTP 403（时间不对）", "HTTP 403: 时间不对": the number says nothing, the words behind it may.
  const said = message
    .replace(/^HTTP \d+: /, '')
    .replace(/：HTTP \d+(?:（(.*)）)?$/, (_all, cause: string = '') =>
      isForPeople(cause) ? `：${cause}` : '，请重试',
    )
  return isForPeople(said) ? said : friendlyErrorText(message, { fallback })
}
