import { askOwner } from '../owner-question'
import { phonePlugin } from '../phone-plugin'

const SCREEN = `position:fixed;inset:0;z-index:2147483645;display:grid;place-content:center;gap:24px;justify-items:center;
  background:linear-gradient(160deg,#41596e,#20242c);color:#fff;font:600 20px system-ui;text-align:center`
const BUTTON =
  'position:absolute;top:48px;right:20px;height:44px;padding:0 18px;border:0;border-radius:22px;background:#fff3;color:#fff;font:15px system-ui'
const LENGTH_S = 3
const TRACKING = {
  label: '跟踪',
  question: '允许“Velmora”跟踪你在其他公司的 App 和网站上的活动吗？',
  yes: '允许',
  no: '要求 App 不跟踪',
}

/** The system asks only once. */
let mayTrack: Promise<boolean> | undefined

/** An ad that is over soon. Whoever closes it early has not watched it. */
export default phonePlugin({
  name: 'Ads',
  create: ({ emit }) => ({
    // The promise itself is kept, so a second call while the question is open waits for the same
    // answer. A reload of the page forgets it.
    requestTracking: () => (mayTrack ??= askOwner(TRACKING)),
    initialize: () => undefined,
    showRewarded: () =>
      new Promise((resolve) => {
        const screen = document.createElement('div')
        const close = document.createElement('button')
        screen.style.cssText = SCREEN
        close.style.cssText = BUTTON
        screen.setAttribute('role', 'dialog')
        screen.setAttribute('aria-label', '广告')
        screen.append('喝口水，休息一下', close)
        let left = LENGTH_S
        const count = () => {
          close.textContent = left > 0 ? `${left} 秒 | 关闭广告` : '关闭广告'
          left -= 1
        }
        // Called once by hand so that the button has its text from the start. The label runs 3, 2,
        // 1 while left falls to 2, 1 and 0; the tick after three seconds drops the number and
        // makes left -1.
        count()
        const timer = setInterval(count, 1000)
        close.onclick = () => {
          clearInterval(timer)
          screen.remove()
          // Below zero means that the countdown has run out: closing after 2.5 seconds finds 0 and
          // gives no reward, closing after 3 seconds finds -1 and does.
          resolve({ rewarded: left < 0 })
        }
        document.documentElement.append(screen)
        emit('rewardedVisible')
      }),
  }),
})
