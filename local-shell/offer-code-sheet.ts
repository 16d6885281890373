/**
 * Opens a modal dialog with a field for a code and hands what was typed to the caller's function.
 * A success closes the dialog, while a failure changes its text and leaves it open for another
 * try. The promise settles in one place, the close handler, with whatever has been redeemed by
 * then.
 */
const STYLE = `inset:auto 8px 8px;width:auto;max-width:420px;margin:auto;padding:20px;border:0;border-radius:28px;
  background:#fff;color:#000;text-align:center;font:15px/1.5 system-ui`
const FIELD = `width:100%;height:52px;margin-top:12px;border:0;border-radius:14px;background:#f3efe8;color:#000;
  font:17px ui-monospace,monospace;text-align:center`
const BUTTON =
  'width:50%;height:52px;margin-top:8px;border:0;background:none;color:#06c;font:600 17px system-ui'

/** The App Store's own sheet for a code. Stays until `redeem` has taken one; resolves with null when it is closed. */
export function askForOfferCode<T>(redeem: (code: string) => Promise<T>): Promise<T | null> {
  const sheet = document.createElement('dialog')
  sheet.setAttribute('aria-label', 'App Store')
  sheet.style.cssText = STYLE
  const words = document.createElement('p')
  words.setAttribute('role', 'status')
  words.textContent = 'App Store　兑换优惠代码'
  const code = document.createElement('input')
  code.setAttribute('aria-label', '优惠代码')
  code.style.cssText = FIELD
  const button = (text: string, act: () => void) => {
    const element = document.createElement('button')
    element.textContent = text
    element.style.cssText = BUTTON
    element.onclick = act
    return element
  }
  return new Promise((resolve) => {
    // Stays null until a code has been taken, which is how the close handler tells a cancelled
    // sheet from a successful one.
    let redeemed: T | null = null
    const take = async () => {
      try {
        // The result is stored before the sheet closes, since closing resolves the promise with
        // it. If the call rejects, the close is skipped and the sheet stays.
        redeemed = await redeem(code.value.trim())
        sheet.close()
      } catch {
        words.textContent = '优惠代码无效或已被使用'
      }
    }
    // Reached by the cancel button, by a redeemed code and by the Escape key, which closes a modal
    // dialog by itself.
    sheet.onclose = () => {
      sheet.remove()
      resolve(redeemed)
    }
    sheet.append(
      words,
      code,
      button('取消', () => sheet.close()),
      button('兑换', () => void take()),
    )
    document.documentElement.append(sheet)
    // A dialog has to be in the document before it can be shown as modal.
    sheet.showModal()
  })
}
