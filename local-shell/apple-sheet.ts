/**
 * Shows a sheet with two buttons over the page and turns the press into a promise of true or
 * false.
 */
const STYLE = `position:fixed;inset:auto 8px 8px;z-index:2147483645;max-width:420px;margin:auto;padding:24px 20px 12px;
  border-radius:28px;background:#fff;color:#000;box-shadow:0 0 0 100vmax #0006;text-align:center;font:16px/1.5 system-ui`
const BUTTON = 'display:block;width:100%;height:50px;border:0;border-radius:12px;font:600 17px system-ui'

/** The system's own question before an app learns who the phone's owner is. */
export function askToContinueWithApple(): Promise<boolean> {
  const sheet = document.createElement('div')
  sheet.setAttribute('role', 'dialog')
  sheet.setAttribute('aria-label', '通过 Apple 登录')
  sheet.style.cssText = STYLE
  const question = document.createElement('p')
  question.textContent = '使用这台模拟 iPhone 的 Apple 账户登录 Velmora？'
  question.style.margin = '0 0 20px'
  // The promise stays pending until a button is pressed; there is no time limit and no rejection.
  return new Promise((resolve) => {
    const choice = (text: string, colours: string, answer: boolean) => {
      const button = document.createElement('button')
      button.textContent = text
      button.style.cssText = `${BUTTON};${colours}`
      button.onclick = () => {
        // Removed before the answer goes out, so the sheet is gone when the caller carries on.
        sheet.remove()
        resolve(answer)
      }
      return button
    }
    sheet.append(
      question,
      choice('继续', 'background:#000;color:#fff', true),
      choice('取消', 'background:none;color:#06c', false),
    )
    // Attached beside the body, not inside it, so replacing the body's content leaves the sheet
    // standing.
    document.documentElement.append(sheet)
  })
}
