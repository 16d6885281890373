/** Lets the first connection wait a moment for the phone app's version, which it has to state. */
export function createNativeVersionCache() {
  let known = ''
  let lookup: Promise<string> | null = null

  function setKnownNativeAppVersion(version: string): void {
    known = version.trim() || known
  }

  function startNativeAppVersionLookup(task: () => Promise<string>): void {
    // The timer puts the task off to a later turn. Running it inside then() also turns a
    // synchronous throw into a rejection, which the catch below absorbs.
    const running: Promise<string> = new Promise<void>((resolve) => setTimeout(resolve))
      .then(task)
      .then(setKnownNativeAppVersion)
      .catch(() => undefined) // the version known before stays
      .then(() => {
        // A newer lookup may have taken the place of this one and must stay visible to those who
        // wait.
        if (lookup === running) lookup = null
        return known
      })
    lookup = running
  }

  function waitForNativeAppVersion(timeoutMs = 400): Promise<string> {
    // A known version answers at once, even while a lookup is still running.
    if (known || !lookup) return Promise.resolve(known)
    const running = lookup
    return new Promise((resolve) => {
      const timer = setTimeout(() => resolve(known), timeoutMs)
      void running.then((version) => {
        clearTimeout(timer)
        resolve(version)
      })
    })
  }

  return {
    setKnownNativeAppVersion,
    startNativeAppVersionLookup,
    waitForNativeAppVersion,
    knownNativeAppVersion: () => known,
    // Also true before the first lookup has started.
    isNativeAppVersionLookupSettled: () => lookup === null,
  }
}
