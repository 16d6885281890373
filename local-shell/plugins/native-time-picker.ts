/*
 * Shows a modal dialog with the browser's time field and two buttons, and settles a promise when
 * it closes. The buttons only close the dialog with an answer; onclose alone reads it and removes
 * the dialog from the page.
 */
import { phonePlugin } from '../phone-plugin'

const STYLE = `inset:auto 8px 8px;width:auto;max-width:420px;margin:auto;padding:20px;border:0;border-radius:28px;
  background:#fff;color:#000;text-align:center`
const FIELD =
  'width:100%;height:64px;border:0;background:#f3efe8;border-radius:16px;font:32px system-ui;text-align:center'
const BUTTON =
  'width:50%;height:52px;margin-top:12px;border:0;background:none;color:#06c;font:600 17px system-ui'

/** The phone's own clock, above the app. */
export default phonePlugin({
  name: 'NativeTimePicker',
  create: () => ({
    pickTime({ value }) {
      const clock = document.createElement('dialog')
      clock.setAttribute('aria-label', '选择时间')
      clock.style.cssText = STYLE
      const time = document.createElement('input')
      time.type = 'time'
      time.value = String(value)
      time.style.cssText = FIELD
      // answer is a function, so the time is read at the click and not when the button is made.
      const button = (text: string, answer: () => string) => {
        const element = document.createElement('button')
        element.textContent = text
        element.style.cssText = BUTTON
        element.onclick = () => clock.close(answer())
        return element
      }
      clock.append(
        time,
        button('取消', () => ''),
        button('确定', () => time.value),
      )
      document.documentElement.append(clock)
      clock.showModal()
      return new Promise((resolve, reject) => {
        clock.onclose = () => {
          clock.remove()
          // An empty answer counts as cancelled: from the cancel button, from a time field left
          // empty, or from the Escape key, which closes without an answer.
          if (clock.returnValue) resolve({ value: clock.returnValue })
          else reject(new Error('cancelled'))
        }
      })
    },
  }),
})
