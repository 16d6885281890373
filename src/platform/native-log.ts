interface NativeLogWindow {
  webkit?: { messageHandlers?: { cwNativeLog?: { postMessage(record: unknown): void } } }
}

/** Hands a log record to the phone, where one listens. Logging never stops what it tells of. */
export function postNativeLog(record: Record<string, unknown>): void {
  try {
    const phone = (window as NativeLogWindow).webkit?.messageHandlers?.cwNativeLog
    phone?.postMessage(record)
  } catch {
    // The console has it already.
  }
}
