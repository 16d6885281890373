import { phonePlugin } from '../phone-plugin'
import { setStatusTone, showStatusStrip, STATUS_BAR_HEIGHT } from '../status-strip'

/** The page itself keeps clear of an iPhone's bar, so only Android's is drawn. */
export default phonePlugin({
  name: 'StatusBar',
  create({ platform }) {
    if (platform === 'android') showStatusStrip()
    return {
      getInfo: () => ({
        visible: true,
        overlays: true,
        height: platform === 'android' ? STATUS_BAR_HEIGHT : 0,
      }),
      setStyle: ({ style }) => setStatusTone(style),
    }
  },
})
