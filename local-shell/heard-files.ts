/** What was said into a recording, by its bytes: a browser understands speech only while it is spoken. */
const words = new Map<string, string>()

export function rememberWords(base64: string, transcript: string): void {
  if (transcript) words.set(base64, transcript)
}

export const wordsOf = (base64: string): string => words.get(base64) ?? ''
