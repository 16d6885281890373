/**
 * Shows a modal menu with one button per entry and a cancel button last, and turns the dialog's
 * return value into an index. Leaving the menu without a button counts as cancelling.
 */
const STYLE = `inset:auto 8px 8px;width:auto;max-width:420px;margin:auto;padding:16px 8px 8px;border:0;border-radius:28px;
  background:#fff;color:#000;text-align:center;font:15px/1.5 system-ui`
const BUTTON =
  'display:block;width:100%;height:52px;border:0;border-top:1px solid #0001;background:none;color:#06c;font:18px system-ui'

/** The phone's own menu, above the app. Resolves with the place of the chosen entry, -1 for none. */
export function askWhich(title: string, entries: string[], cancel: string): Promise<number> {
  const menu = document.createElement('dialog')
  menu.style.cssText = STYLE
  menu.append(title)
  for (const [at, text] of [...entries, cancel].entries()) {
    const button = document.createElement('button')
    button.textContent = text
    button.style.cssText = BUTTON
    button.onclick = () => menu.close(String(at))
    menu.append(button)
  }
  document.documentElement.append(menu)
  menu.showModal()
  return new Promise((resolve) => {
    menu.onclose = () => {
      menu.remove()
      // With no return value, as after Escape, Number would give 0 and so choose the first entry;
      // NaN fails the comparison and yields -1. With 2 entries the cancel button returns 2, which
      // is not below 2, so it gives -1 too.
      const at = Number(menu.returnValue || NaN)
      resolve(at < entries.length ? at : -1)
    }
  })
}
