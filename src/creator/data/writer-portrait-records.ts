type Open = () => void

let opener: Open | null = null
let registrations = 0

/** Each page that makes portraits can show its records; the newest one is asked. Returns the way to end that. */
export function registerWriterPortraitRecordsOpener(open: Open): () => void {
  opener = open
  registrations += 1
  return () => {
    registrations = Math.max(0, registrations - 1)
    if (!registrations) opener = null
  }
}

/** False when no such page is open. */
export function openWriterPortraitRecords(): boolean {
  opener?.()
  return opener !== null
}
