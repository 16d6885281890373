import { APP_INFO } from './app-info'
import { installBridge } from './bridge'
import { chosenPlatform } from './chosen-platform'
import { openAskedPage } from './open-page'

const platform = chosenPlatform()
// A plain local page knows an app version as well, so that no feature hides in it.
Object.assign(window, { __VELMORA_NATIVE_APP_INFO__: { platform: platform ?? 'android', ...APP_INFO } })
if (platform) installBridge(platform)
openAskedPage()
