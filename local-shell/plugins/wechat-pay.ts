import { payAppState, payInApp } from '../pay-app'
import { phonePlugin, type Options } from '../phone-plugin'

/** The phone holds what WeChat has said until the page asks, also one that is loaded anew. */
const RESULT = 'local-phone.wechat-pay-result'
/** So late that the user is back in the app before WeChat has said anything. */
const LATE_MS = 6000
const keep = (result: Options) => localStorage.setItem(RESULT, JSON.stringify(result))

export default phonePlugin({
  name: 'WeChatPay',
  only: 'android',
  create(phone) {
    return {
      getCapabilities: () => ({
        available: true,
        installed: payAppState('wechat') !== 'missing',
        supported: !['missing', 'old'].includes(payAppState('wechat')),
      }),
      /** Answers as soon as WeChat opens; what comes of it is kept until the page asks. */
      sendPayRequest({ prepayId, orderNo }) {
        setTimeout(async () => {
          phone.setActive(false)
          const errCode = await payInApp('微信支付', String(prepayId)).then(
            (isPaid) => (isPaid ? 0 : -2),
            () => -1,
          )
          const tell = () => keep({ hasResult: true, errCode, orderNo, prepayId, receivedAtMs: Date.now() })
          if (payAppState('wechat') === 'late') setTimeout(tell, LATE_MS)
          else tell()
          phone.setActive(true)
        }, 300)
        return { accepted: true }
      },
      consumePendingResult() {
        const answer = localStorage.getItem(RESULT)
        localStorage.removeItem(RESULT)
        return answer ? (JSON.parse(answer) as Options) : { hasResult: false }
      },
    }
  },
})
