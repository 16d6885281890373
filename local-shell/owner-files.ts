interface FileQuestion {
  accept: string
  multiple?: boolean
  /** Taken now, on devices with a camera. */
  capture?: boolean
  /** What the plugin says when the owner chooses nothing. */
  cancelled: string
}

/** The phone's albums and folders are those of the machine that it runs on. */
export function askForFiles({ accept, multiple = false, capture, cancelled }: FileQuestion): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), {
    type: 'file',
    accept,
    multiple,
    hidden: true,
  })
  if (capture) input.capture = 'environment'
  document.documentElement.append(input)
  return new Promise<File[]>((resolve, reject) => {
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => reject(new Error(cancelled))
    input.click()
  }).finally(() => input.remove())
}

export function saveToDownloads(file: Blob, name: string): void {
  const href = URL.createObjectURL(file)
  Object.assign(document.createElement('a'), { href, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}
