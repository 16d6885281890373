const VERSION = 'local-phone.app-version'

/** Of a phone app that is new enough for everything the page can do, unless an older one is to be tried. */
export const APP_INFO = {
  nativeAppVersion: localStorage.getItem(VERSION) ?? '1.10.8',
  nativeAppBuildNumber: '190003',
  bundleIdentifier: 'com.example.velmora',
}
