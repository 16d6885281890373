import { defineComponent, h } from 'vue'
import { lazyPage } from './app-registry'
import type { LazyPage } from './app-registry'

/** Stands in the registration of a page that isn't built yet: its name and a way back. */
export function placeholderPage(title: string): LazyPage {
  return lazyPage(async () => {
    const { default: PlaceholderPage } = await import('./PlaceholderPage.vue')
    return { default: defineComponent(() => () => h(PlaceholderPage, { title })) }
  })
}
