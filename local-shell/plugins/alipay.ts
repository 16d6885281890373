/*
 * Takes a payment by putting the app into the background, letting the simulated pay app ask the
 * owner, and translating the answer into a status code.
 */
import { payAppState, payInApp } from '../pay-app'
import { phonePlugin } from '../phone-plugin'

export default phonePlugin({
  name: 'Alipay',
  only: 'android',
  create: (phone) => ({
    getCapabilities: () => ({ available: true, installed: payAppState('alipay') !== 'missing' }),
    async pay({ orderString }) {
      // The order string is read as a query string, with the order's reference inside the JSON of
      // biz_content.
      const content = new URLSearchParams(String(orderString)).get('biz_content') ?? '{}'
      const { out_trade_no: reference } = JSON.parse(content) as { out_trade_no?: string }
      phone.setActive(false)
      try {
        const resultStatus = (await payInApp('支付宝', reference ?? '')) ? '9000' : '6001'
        // In the silent state the payment has run its course, but the page gets no status.
        return payAppState('alipay') === 'silent' ? {} : { resultStatus }
      } finally {
        // Brings the app back even when the payment throws.
        phone.setActive(true)
      }
    },
  }),
})
