import { callOutcome } from './call-outcome'
import { newClientId } from './client-ids'

export interface SendIds {
  /** Sends something new to the server under the id that belongs to this content. */
  send<T>(content: unknown, send: (id: string) => Promise<T>): Promise<T>
}

/**
 * One id for one action. A try without an answer may have happened: the same content goes out under the same id
 * again, and the server does it once. Only its yes or no ends the id.
 */
export function createSendIds(newId: () => string = newClientId): SendIds {
  const open = new Map<string, string>()
  return {
    async send(content, send) {
      const key = JSON.stringify(content)
      const id = open.get(key) ?? newId()
      open.set(key, id)
      const settle = () => {
        if (open.get(key) === id) open.delete(key)
      }
      try {
        const answer = await send(id)
        if (Object(answer).outcome !== 'unanswered') settle()
        return answer
      } catch (error) {
        if (callOutcome(error) === 'refused') settle()
        throw error
      }
    },
  }
}
