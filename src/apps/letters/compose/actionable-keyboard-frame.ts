export interface KeyboardFrame {
  top: number
  left: number
  right: number
  width: number
}

type Size = Pick<VisualViewport, 'width' | 'height'>
type Viewport = Size & Pick<VisualViewport, 'offsetTop' | 'offsetLeft'>

/** The line on which a bar above the keyboard stands; `inset` is what the phone says the keyboard covers. */
export function actionableKeyboardFrame(
  layout: Size,
  viewport: Viewport | null,
  inset: number,
): KeyboardFrame {
  const bottom = viewport ? viewport.offsetTop + viewport.height : layout.height
  const end = viewport ? viewport.offsetLeft + viewport.width : layout.width
  const left = Math.max(0, Math.ceil(viewport?.offsetLeft ?? 0))
  const right = Math.max(0, Math.ceil(layout.width - end))
  return {
    left,
    right,
    top: Math.max(0, Math.floor(Math.min(bottom, layout.height - inset))),
    width: Math.max(0, layout.width - left - right),
  }
}
