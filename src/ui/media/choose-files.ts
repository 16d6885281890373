/** Newer than the file input's `cancel` event in every engine, so with it that event can be relied on. */
const TELLS_CANCEL = 'popover' in HTMLElement.prototype
/** Elsewhere the page's focus comes back before a large photo, or one from a cloud, has arrived. */
const LATE_FILE_MS = 3000

export interface FileChoice {
  accept: string
  multiple?: boolean
}

/** Opens the browser's file dialog. Cancelling it gives no files. */
export function chooseFiles({ accept, multiple = false }: FileChoice): Promise<File[]> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = accept
    input.multiple = multiple
    input.tabIndex = -1
    input.ariaHidden = 'true'
    input.style.cssText = 'position:fixed;left:-9999px;opacity:0'
    const ended = new AbortController()
    const { signal } = ended

    function settle(): void {
      if (signal.aborted) return
      ended.abort()
      input.remove()
      resolve([...(input.files ?? [])])
    }

    input.addEventListener('change', settle, { signal })
    input.addEventListener('cancel', settle, { signal })
    if (!TELLS_CANCEL) {
      const wait = () => setTimeout(settle, LATE_FILE_MS)
      window.addEventListener('focus', wait, { signal, once: true })
    }
    document.body.append(input)
    input.click()
  })
}
