/*
 * Serves and builds the static about and support pages with their stylesheet, as a Vite plugin.
 * configResolved has to run first, since it sets the folder, base path and operator values that
 * the other hooks read. The development server fills a page anew for each request, the build once
 * per page, and both go through pageAt and fillPage.
 */
import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { operatorSettings } from '../../../platform/operator-settings'
import { LEGAL_DOCUMENT_ANCHORS } from '../../data/legal-documents'

const PAGES = ['about', 'support'] as const
const STYLES = 'site.css'

/** Plain pages beside the app, for those who haven't got it: what it is, and whom to ask. */
export function sitePages(): Plugin {
  let folder = ''
  let base = ''
  let operator = operatorSettings({})
  const read = (file: string) => readFileSync(`${folder}/${file}`, 'utf8')
  const pageAt = (page: string, webAddress: string) =>
    fillPage(read(`${page}.html`), { ...operator, ...siteLinks(new URL(base, webAddress).href) })

  return {
    name: 'site-pages',
    configResolved(config) {
      folder = `${config.root}/src/settings/legal/site`
      base = config.base
      operator = operatorSettings(config.env)
    },
    configureServer({ middlewares }) {
      middlewares.use((request, response, next) => {
        // The query is cut off before comparing, so '/about/?x=1' still finds the page when the
        // base is '/'. The closing slash is required; '/about' is passed on.
        const path = request.originalUrl?.split(/[?#]/, 1)[0]
        const page = PAGES.find((each) => path === `${base}${each}/`)
        if (page) {
          response.setHeader('Content-Type', 'text/html; charset=utf-8')
          response.end(pageAt(page, `http://${request.headers.host}`))
        } else if (path === `${base}${STYLES}`) {
          response.setHeader('Content-Type', 'text/css')
          response.end(read(STYLES))
        } else {
          next()
        }
      })
    },
    generateBundle() {
      for (const page of PAGES) {
        // No request tells the host during a build, so the links start from the operator's website
        // address.
        const source = pageAt(page, operator.websiteUrl)
        this.emitFile({ type: 'asset', fileName: `${page}/index.html`, source })
      }
      this.emitFile({ type: 'asset', fileName: STYLES, source: read(STYLES) })
    },
  }
}

function siteLinks(app: string): Record<string, string> {
  const documents = Object.entries(LEGAL_DOCUMENT_ANCHORS).map(([id, anchor]) => [id, `${app}#${anchor}`])
  // The address must end with a slash, as the paths are simply appended.
  return { ...Object.fromEntries(documents), support: `${app}support/`, icon: `${app}brand-icon.png` }
}

/** Puts the deployment's own values into a page, as text. */
export function fillPage(html: string, values: Readonly<Record<string, string>>): string {
  // A replacer function keeps a $ in a value literal, and as there is one pass, a {{name}} inside
  // a value isn't filled in turn. An empty string counts as a value; only a missing one throws.
  return html.replace(/\{\{(\w+)\}\}/g, (_, name: string) => {
    const value = values[name]
    if (value === undefined) throw new Error(`no value for {{${name}}}`)
    return value.replace(/[&<>"]/g, (letter) => `&#${letter.charCodeAt(0)};`)
  })
}
