import { payInApp } from '../pay-app'
import { phonePlugin, type Options } from '../phone-plugin'

export default phonePlugin({
  name: 'WeChatPay',
  only: 'android',
  create(phone) {
    let result: Options | null = null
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
          result = { hasResult: true, errCode, orderNo, prepayId, receivedAtMs: Date.now() }
          phone.setActive(true)
        }, 300)
        return { accepted: true }
      },
      consumePendingResult() {
        const answer = result ?? { hasResult: false }
        result = null
        return answer
      },
    }
  },
})
