/*
 * Works out where a caret has to be drawn over a text field. Focus and input schedule a
 * measurement for the next frame: the text up to the selection's end is laid out in an off-screen
 * copy of the field, and the place of a marker behind it becomes the caret's style. Blur and the
 * end of the scope cancel the frame and clear the style.
 */
import { onScopeDispose, shallowRef, type CSSProperties, type Ref } from 'vue'
import { isLegacyAndroidWebView } from '@/account/auth/legacy-android-web-view'
import { lineHeightOf } from '@/ui/input/field-geometry'

const LEAST_HEIGHT = 14
const COPIED = ['fontFamily', 'fontSize', 'fontWeight', 'letterSpacing', 'lineHeight', 'padding'] as const

/** Old web views lose the caret of a text field, so there it is drawn. Null where the field has its own. */
export function useDrawnCaret(field: Readonly<Ref<HTMLInputElement | HTMLTextAreaElement | null>>) {
  const caret = shallowRef<CSSProperties | null>(null)
  if (!isLegacyAndroidWebView()) return { caret, isDrawn: false, listeners: {} }

  /** Holds the text before the caret, laid out as in the field. */
  const mirror = document.createElement('div')
  const end = document.createElement('span')
  end.textContent = '\u200b'
  let frame = 0

  function measure(): void {
    const input = field.value
    // The field may have lost focus between scheduling and this frame.
    if (!input || document.activeElement !== input) return
    const isArea = input instanceof HTMLTextAreaElement
    const look = getComputedStyle(input)
    for (const name of COPIED) mirror.style[name] = look[name]
    // The fixed position also makes the mirror the offset parent of the marker, so the offsets
    // below count from the mirror's own edge.
    Object.assign(mirror.style, {
      position: 'fixed',
      left: '-9999px',
      boxSizing: 'border-box',
      width: isArea ? `${input.clientWidth}px` : 'max-content',
      whiteSpace: isArea ? 'pre-wrap' : 'pre',
      overflowWrap: 'anywhere',
    })
    mirror.replaceChildren(input.value.slice(0, input.selectionEnd ?? input.value.length), end)
    document.body.append(mirror)
    const paddingTop = Number.parseFloat(look.paddingTop) || 0
    const paddingLeft = Number.parseFloat(look.paddingLeft) || 0
    const room = input.clientHeight - 2 * paddingTop
    // A line height of 24 in a room of 20 gives 20; in a room of 10 it gives 14.
    const height = Math.max(LEAST_HEIGHT, Math.min(lineHeightOf(input), room))
    const top = isArea ? end.offsetTop - input.scrollTop : (input.clientHeight - height) / 2
    const left = Math.max(paddingLeft, end.offsetLeft - input.scrollLeft)
    mirror.remove()
    caret.value = {
      left: `${input.offsetLeft + left}px`,
      top: `${input.offsetTop + top}px`,
      height: `${height}px`,
    }
  }

  function schedule(): void {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(measure)
  }
  function hide(): void {
    cancelAnimationFrame(frame)
    caret.value = null
  }
  onScopeDispose(hide)
  return { caret, isDrawn: true, listeners: { focus: schedule, input: schedule, blur: hide } }
}
