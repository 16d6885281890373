/*
 * Listens for uncaught errors and unhandled rejections and passes both to one callback in a plain,
 * shortened form. Stopping only silences the callback: the handlers stay in place, so the chain to
 * an earlier `onerror` isn't broken.
 */
import { failureMessage } from './startup/failure-message'

type Report = (error: Record<string, unknown>, details?: Record<string, unknown>) => void

/** Hands uncaught errors to `report` until it is stopped; other handlers of the page still run. */
export function forwardFatalErrors(report: Report): () => void {
  let forwarding = true
  const previous = window.onerror
  window.onerror = (event, source, lineno, colno, error) => {
    if (forwarding) {
      // `onerror` can receive an Event instead of a text, and then its type serves as the message.
      const message = typeof event === 'string' ? event : event.type
      report(
        { message: message.slice(0, 500), source: source?.slice(0, 240) ?? '', lineno, colno },
        { error: error ? failureMessage(error) : '' },
      )
    }
    // The result matters to the browser: true would suppress its own error report, so the earlier
    // handler decides, and otherwise false keeps that report.
    return previous ? (previous.call(window, event, source, lineno, colno, error) as unknown) : false
  }
  window.addEventListener('unhandledrejection', ({ reason }: PromiseRejectionEvent) => {
    if (!forwarding) return
    const message = reason === undefined || reason === null ? '' : failureMessage(reason)
    report({ message, kind: 'unhandledrejection' })
  })
  return () => void (forwarding = false)
}
