/** Pictures that can be painted without a blank frame, and those on their way. */
const decodedImages = new Set<string>()
/**
 * Callers that ask for an address while it loads share one promise.
 */
const loadsInFlight = new Map<string, Promise<boolean>>()

/**
 * Resolves to false on failure instead of rejecting. Failures aren't remembered, so a later call
 * tries again.
 */
export function loadImageOnce(url: string): Promise<boolean> {
  if (decodedImages.has(url)) return Promise.resolve(true)
  const running = loadsInFlight.get(url)
  if (running) return running
  const load = decodeImage(url).then((isDecoded) => {
    if (isDecoded) decodedImages.add(url)
    // After a reset another load of the same address may have taken this place, and the older one
    // must not remove it.
    if (loadsInFlight.get(url) === load) loadsInFlight.delete(url)
    return isDecoded
  })
  loadsInFlight.set(url, load)
  return load
}

function decodeImage(url: string): Promise<boolean> {
  return new Promise((resolve) => {
    const image = new Image()
    image.decoding = 'async'
    image.addEventListener('load', () => resolve(true), { once: true })
    image.addEventListener('error', () => resolve(false), { once: true })
    // Set after the listeners are in place. The first signal to resolve the promise wins, and
    // later ones have no effect.
    image.src = url
    // A failed decode says nothing yet: the events decide.
    image.decode?.().then(
      () => resolve(true),
      () => undefined,
    )
  })
}

export function preloadImage(url: string): void {
  void preloadImageAndWait(url)
}

export async function preloadImageAndWait(url: string): Promise<boolean> {
  const address = url.trim()
  // Blank addresses, and places without an Image class such as a server, count as not loaded.
  return address && typeof Image !== 'undefined' ? loadImageOnce(address) : false
}

const IMAGE_VALUE = 'image:'

export function preloadAppearanceImages(values: Readonly<Record<string, string>>): void {
  for (const value of Object.values(values)) {
    // Values without the prefix are skipped; 'image:a.png' loads 'a.png'.
    if (value.startsWith(IMAGE_VALUE)) preloadImage(value.slice(IMAGE_VALUE.length))
  }
}

export function isBackgroundImageDecoded(url: string): boolean {
  return decodedImages.has(url.trim())
}

/**
 * Records the address without loading it, so loadImageOnce then answers true at once.
 */
export function markBackgroundImageDecoded(url: string): void {
  const address = url.trim()
  if (address) decodedImages.add(address)
}

export function forgetBackgroundImageDecoded(url: string): void {
  decodedImages.delete(url.trim())
}

export function resetBackgroundImages(): void {
  decodedImages.clear()
  loadsInFlight.clear()
}
