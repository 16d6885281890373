import { askOwner } from '../owner-question'
import { phonePlugin } from '../phone-plugin'

export default phonePlugin({
  name: 'AppReview',
  only: 'ios',
  create: () => ({
    // What the owner answers is between them and the store.
    requestReview() {
      void askOwner({
        label: '评分',
        question: '喜欢“Velmora”吗？轻点星形以在 App Store 中评分。',
        yes: '★★★★★',
        no: '以后',
      })
    },
  }),
})
