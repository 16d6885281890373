import { defineAsyncComponent, defineComponent, h } from 'vue'
import type { Component } from 'vue'
import { isBatteryStoreAvailable } from '@/core/compliance/battery-store-access'
import type { LazyPage } from '@/shell/navigation/app-registry'

const asyncPage = (loader: LazyPage['loader']): Component =>
  defineAsyncComponent(async () => (await loader()).default)

const BatteryStoreUnavailablePage = asyncPage(() => import('./about/BatteryStoreUnavailablePage.vue'))

/** Shows a page of the store where the store is offered, with everything that the page was given. */
export function BatteryStoreRouteBoundary(loader: LazyPage['loader']): Component {
  const StorePage = asyncPage(loader)
  return defineComponent({
    name: 'BatteryStoreRouteBoundary',
    inheritAttrs: false,
    setup(_props, { attrs }) {
      const page = isBatteryStoreAvailable() ? StorePage : BatteryStoreUnavailablePage
      return () => h(page, attrs)
    },
  })
}
