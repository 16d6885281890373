import { errorSentence } from '@/core/error-sentence'
import type { Character } from './character'

/** All but the avatar was saved; whoever tries again goes on with this record instead of a second one. */
export class AvatarNotSavedError extends Error {
  constructor(
    failure: string,
    readonly character: Character,
    cause: unknown,
  ) {
    super(`${failure}：${errorSentence(cause, '请稍后重试')}`, { cause })
    this.name = 'AvatarNotSavedError'
  }
}
