import { WISH_TEXT_MAX_LENGTH } from '../wish-composer-draft'

/** Puts what was said where the text ended when the user began to speak. */
export function insertSpoken(text: string, at: number, spoken: string): string {
  const before = text.slice(0, at)
  const joint = /[^\s，。、！？,.!?]$/.test(before) ? '，' : ''
  return (before + joint + spoken + text.slice(at)).slice(0, WISH_TEXT_MAX_LENGTH)
}
