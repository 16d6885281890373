/**
 * Asks a yes-or-no question on a sheet over the page and resolves with the answer. The sheet is a
 * plain element and no modal dialog, so Escape does not close it and the promise waits until one
 * of the two buttons is pressed. Its huge spread shadow dims the rest of the page.
 */
const SHEET = `position:fixed;inset:auto 8px 8px;z-index:2147483647;max-width:420px;margin:auto;padding:24px 20px 12px;
  border-radius:28px;background:#fff;color:#000;box-shadow:0 0 0 100vmax #0006;text-align:center;font:16px/1.5 system-ui`
const BUTTON = 'display:block;width:100%;height:50px;border:0;border-radius:12px;font:600 17px system-ui'

interface OwnerQuestion {
  label: string
  question: string
  yes: string
  no: string
}

/** What the system itself asks the phone's owner, above the app. */
export function askOwner({ label, question, yes, no }: OwnerQuestion): Promise<boolean> {
  const sheet = document.createElement('div')
  sheet.setAttribute('role', 'dialog')
  sheet.setAttribute('aria-label', label)
  sheet.style.cssText = SHEET
  const words = document.createElement('p')
  words.textContent = question
  words.style.margin = '0 0 20px'
  return new Promise((resolve) => {
    // Builds one answer button. Either one takes the sheet away before it resolves, so a caller
    // that goes on to ask something else finds this question gone.
    const choice = (text: string, colours: string, answer: boolean) => {
      const button = document.createElement('button')
      button.textContent = text
      button.style.cssText = `${BUTTON};${colours}`
      button.onclick = () => {
        sheet.remove()
        resolve(answer)
      }
      return button
    }
    sheet.append(
      words,
      choice(yes, 'background:#000;color:#fff', true),
      choice(no, 'background:none;color:#06c', false),
    )
    document.documentElement.append(sheet)
  })
}
