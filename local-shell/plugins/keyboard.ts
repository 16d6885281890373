import { createDrawnKeyboard } from '../drawn-keyboard'
import { phonePlugin } from '../phone-plugin'

const MOVE_MS = 250
const TYPED_INTO = [
  'input:not([type=button], [type=checkbox], [type=color], [type=file], [type=radio], [type=range], [type=reset], [type=submit])',
  'textarea',
  '[contenteditable=""]',
  '[contenteditable="true"]',
].join()

/** Comes and goes with the focus of a text field, as on a phone; the typing is done on the computer's keys. */
export default phonePlugin({
  name: 'Keyboard',
  create({ platform, emit }) {
    const drawn = createDrawnKeyboard()
    let shown = false
    let arrival: ReturnType<typeof setTimeout> | undefined

    function update(): void {
      const field = document.activeElement
      const wanted = !!field?.matches(TYPED_INTO) && !field.matches(':read-only, [inputmode=none]')
      if (wanted === shown) return
      shown = wanted
      const size = wanted ? { keyboardHeight: drawn.height } : {}
      // An Android window shrinks above its keyboard. A browser's window can't, so nothing may cover it.
      if (platform === 'ios') drawn.move(wanted, MOVE_MS)
      emit(wanted ? 'keyboardWillShow' : 'keyboardWillHide', size)
      clearTimeout(arrival)
      arrival = setTimeout(() => emit(wanted ? 'keyboardDidShow' : 'keyboardDidHide', size), MOVE_MS)
    }

    // An iPhone's buttons don't take the focus: the keyboard stays until the page sends it away.
    const keepFocus = (event: MouseEvent): void => {
      if (shown && event.target instanceof Element && event.target.closest('button, a'))
        event.preventDefault()
    }
    if (platform === 'ios') document.addEventListener('mousedown', keepFocus)
    document.addEventListener('focusin', update)
    // While the focus moves from field to field, none has it for a moment.
    document.addEventListener('focusout', () => setTimeout(update))
    return {
      // This keyboard neither scrolls the page nor carries a bar: both are as the app wants them.
      setScroll: () => undefined,
      setAccessoryBarVisible: () => undefined,
    }
  },
})
