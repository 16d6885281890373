import { phonePlugin } from '../phone-plugin'

/** The number on the app's icon stands before the tab's title. */
export default phonePlugin({
  name: 'NativeAppBadge',
  create: () => ({
    setBadgeCount({ count }) {
      const title = document.title.replace(/^\(\d+\) /, '')
      document.title = Number(count) > 0 ? `(${count}) ${title}` : title
    },
  }),
})
