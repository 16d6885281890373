/** How the build marks the links to the scripts of a signed-in user's first page. Browsers ignore it. */
export const FIRST_PAGE_LINK = 'first-page'

/** Makes the browser load them beside the phone itself. */
export function preloadFirstPage(): void {
  document.querySelectorAll<HTMLLinkElement>(`link[rel=${FIRST_PAGE_LINK}]`).forEach((link) => {
    link.rel = 'modulepreload'
  })
}
