import '@/ui/styles/base.css'
import '@phosphor-icons/web/bold/style.css'
import { lookFromAddress } from '@/pose/composer/quality/look-from-address'
import { dezazStyles } from '@/pose/composer/page/dezaz-styles'
import { fillCoupleSelfieRoot } from '@/pose/composer/page/fill-couple-selfie-root'
import { pageText } from '@/pose/composer/page/page-text'
import film from '@/pose/composer/page/styles/film.css?raw'
import legacy from '@/pose/composer/page/styles/legacy.css?raw'
import shared from '@/pose/composer/page/styles/shared.css?raw'

/**
 * The composer as a page of its own, with photos that stay on this device: `?legacyTheme`, `?film`,
 * `?quality=low`. The app shows neither these looks nor free mode's tray nor recipes.
 */
const STYLES = { legacy: [legacy], film: [legacy, film], dezaz: [dezazStyles] }

const root = document.querySelector('main')!
const { theme, tier } = lookFromAddress(location.search)
const page = pageText(shared, ...STYLES[theme])
const { head } = new DOMParser().parseFromString(page, 'text/html')
document.head.append(...head.querySelectorAll('meta[name], link, title'))
fillCoupleSelfieRoot(root, page)
root.classList.add(`theme-${theme}`, ...(tier ? [`quality-${tier}`] : []))
if (theme === 'legacy') root.querySelector('.boot-title')!.textContent = document.title
else document.title = '合照'

// The engine reads its look once, when it loads.
Object.assign(window, { __LEGACY_THEME__: theme === 'legacy', __FILM_THEME__: theme === 'film' })
const { mountCoupleSelfie } = await import('@/pose/composer/mount-couple-selfie')
mountCoupleSelfie(root)
