import { newClientId } from '@/platform/client-ids'

/**
 * The id under which an amount is sent. A try that got no answer may have been paid: the same amount goes out
 * under the same id again, and the server takes the money once.
 */
export function createSendIds() {
  let open: { subject: string; id: string } | null = null
  return {
    idFor(...subject: readonly unknown[]): string {
      const key = JSON.stringify(subject)
      if (open?.subject !== key) open = { subject: key, id: newClientId() }
      return open.id
    },
    /** Only the server's refusals carry a code. */
    noteFailure(error: unknown): void {
      if ((error as { code?: unknown } | null)?.code) open = null
    },
  }
}
