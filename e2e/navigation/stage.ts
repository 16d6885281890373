/*
 * Builds a small Vue app around the real shell navigation, with sample pages in place of the real
 * ones. The apps are registered first, then the navigation is put on window, and only then is the
 * sample phone mounted.
 */
import { createApp, defineComponent, h } from 'vue'
import { lazyPage, registerApp } from '@/shell/navigation/app-registry'
import type { AppPage } from '@/shell/navigation/app-registry'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import '@/ui/styles/tokens.css'
import SampleChat from './SampleChat.vue'
import SamplePage from './SamplePage.vue'
import SamplePhone from './SamplePhone.vue'

/** The journeys open pages through this, as the phone's own pages do. */
export type StageWindow = Window & { phone: ReturnType<typeof useShellNavigation> }

/**
 * The wrapper declares no props, so whatever a page is opened with arrives in attrs and is handed
 * on to SamplePage. An attribute called title would win over the title given here, because attrs
 * are spread last.
 */
const page = (title: string): AppPage =>
  lazyPage(async () => ({
    default: defineComponent(
      (_, { attrs }) =>
        () =>
          h(SamplePage, { title, ...attrs }),
    ),
  }))

/**
 * Kept outside the component, so the first setup throws and the next one succeeds. Loading the
 * document anew starts over with a failure.
 */
let isMended = false
const BrokenPage = defineComponent({
  setup() {
    if (!isMended) {
      isMended = true
      throw new Error('no data yet')
    }
    // Being async, it fails as a rejected promise and not as a throw within the click itself.
    const fail = async (): Promise<void> => {
      throw new Error('the button failed')
    }
    return () => h('button', { 'data-page': 'Broken', onClick: fail }, 'Press')
  },
})

registerApp({
  appId: 'settings',
  defaultPage: 'Settings',
  pages: {
    Settings: page('Settings'),
    Account: page('Account'),
    Phone: page('Phone'),
    Late: lazyPage(() => import('./LatePage.vue')),
    Broken: lazyPage(async () => ({ default: BrokenPage })),
  },
})
registerApp({ appId: 'letters', defaultPage: 'Mailbox', pages: { Mailbox: page('Mailbox') } })
registerApp({
  appId: 'rerazozivuriv',
  defaultPage: 'Layout',
  pages: { Layout: SampleChat, ChatRoom: page('Chat'), ChatInfo: page('Info') },
})

;(window as unknown as StageWindow).phone = useShellNavigation()
const app = createApp(SamplePhone)
app.config.globalProperties.$text = (text: string) => text
app.mount('#app')
