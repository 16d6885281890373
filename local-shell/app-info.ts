/** Of a phone app that is new enough for everything the page can do. */
export const APP_INFO = {
  nativeAppVersion: '1.10.8',
  nativeAppBuildNumber: '190003',
  bundleIdentifier: 'com.example.velmora',
}
