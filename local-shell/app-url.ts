type UrlHandler = (url: string) => void

let open: UrlHandler = () => undefined

/** The plugin that tells the app of addresses opened from outside. */
export function onAppUrl(handler: UrlHandler): void {
  open = handler
}

export const openAppUrl: UrlHandler = (url) => open(url)
