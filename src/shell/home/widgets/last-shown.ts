import { getSessionUserId } from '@/core/session/access'
import { getActingCharacterId } from '@/core/session/acting-identity'
import { isDictionary } from '@/platform/read-values'

/** What a widget of this persona showed last: it stands there again until it has been read anew. */
export function lastShown<T extends object>(widget: string) {
  const key = () => `cw_home_widget:${widget}:${getSessionUserId()}:${getActingCharacterId()}`
  return {
    read(): T | undefined {
      try {
        const stored: unknown = JSON.parse(localStorage.getItem(key()) ?? 'null')
        return isDictionary(stored) ? (stored as T) : undefined
      } catch {
        return undefined
      }
    },
    write(shown: T): void {
      try {
        localStorage.setItem(key(), JSON.stringify(shown))
      } catch {
        // the widget then begins empty
      }
    },
  }
}
