/*
 * Creates the showcase's Vue app, installs the display text global on it, then mounts it at
 * `#app`.
 */
import { createApp } from 'vue'
import '@/ui/styles/base.css'
import '@phosphor-icons/web/bold/style.css'
import '@phosphor-icons/web/fill/style.css'
import { installDisplayTextGlobal } from '@/platform/display/display-text'
import ShowcaseApp from './ShowcaseApp.vue'

const app = createApp(ShowcaseApp)
installDisplayTextGlobal(app)
app.mount('#app')
