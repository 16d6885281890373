import { payInApp } from '../pay-app'
import { phonePlugin, type Options } from '../phone-plugin'

/** The phone holds what WeChat has said until the page asks, also one that is loaded anew. */
const RESULT = 'local-phone.wechat-pay-result'
const keep = (result: Options) => localStorage.setItem(RESULT, JSON.stringify(result))

export default phonePlugin({
  name: 'WeChatPay',
  only: 'android',
  create(phone) {
    return {
      getCapabilities: () => ({ available: true, installed: true, supported: true }),
      /** Answers as soon as WeChat opens; what comes of it is kept until the page asks. */
      sendPayRequest({ prepayId, orderNo }) {
        setTimeout(async () => {
          phone.setActive(false)
          const errCode = await payInApp('微信支付', String(prepayId)).then(
            (isPaid) => (isPaid ? 0 : -2),
            () => -1,
          )
          keep({ hasResult: true, errCode, orderNo, prepayId, receivedAtMs: Date.now() })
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
