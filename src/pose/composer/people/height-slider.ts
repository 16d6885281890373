/** The height at a place along the slider. */
export function valueAt(x: number, area: { left: number; width: number }, slider: HTMLInputElement): number {
  // A step that is empty, zero or not a number counts as 1, so the division below can't fail on
  // it.
  const [min, max, step] = [Number(slider.min), Number(slider.max), Number(slider.step) || 1]
  const share = Math.min(1, Math.max(0, (x - area.left) / Math.max(1, area.width)))
  // With min 150, max 190 and step 1, a pointer 33 px into a width of 200 gives share 0.165, thus
  // 156.6, rounded to 157.
  const value = Math.round((min + share * (max - min)) / step) * step
  // Rounding can overshoot an end that is no multiple of the step: max 198 with step 5 rounds to
  // 200 and comes back to 198.
  return Math.min(max, Math.max(min, value))
}

/** A drag anywhere on the slider's line changes the height, and neither scrolls nor turns the couple. */
export function bindHeightSlider(slider: HTMLInputElement, setOrbitEnabled: (isOn: boolean) => void): void {
  // The mark sits on the element itself, so binding it twice adds no second set of listeners.
  if (slider.dataset.heightBound) return
  slider.dataset.heightBound = 'true'
  const area = slider.closest<HTMLElement>('.height-slider-hit') ?? slider
  let pointer: number | null = null

  function follow(event: PointerEvent): void {
    const value = String(valueAt(event.clientX, area.getBoundingClientRect(), slider))
    if (value === slider.value) return
    slider.value = value
    // A value set by script fires no event, so listeners for typed or keyed changes hear of the
    // drag through this one.
    slider.dispatchEvent(new Event('input', { bubbles: true }))
  }

  function letGo(event: PointerEvent): void {
    if (event.pointerId !== pointer) return
    // Cleared before the capture is released: the release brings lostpointercapture back here, and
    // that second call then stops at the check above.
    pointer = null
    if (area.hasPointerCapture(event.pointerId)) area.releasePointerCapture(event.pointerId)
    setOrbitEnabled(true)
  }

  area.addEventListener('pointerdown', (event) => {
    if (event.button > 0 || pointer !== null) return
    pointer = event.pointerId
    area.setPointerCapture(event.pointerId)
    setOrbitEnabled(false)
    follow(event)
    event.preventDefault()
    event.stopPropagation()
  })
  area.addEventListener('pointermove', (event) => event.pointerId === pointer && follow(event))
  for (const end of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
    area.addEventListener(end, letGo)
  }
  // Browsers may treat touch listeners as passive, where preventDefault has no effect; hence the
  // explicit option.
  area.addEventListener(
    'touchmove',
    (event) => pointer !== null && event.cancelable && event.preventDefault(),
    {
      passive: false,
    },
  )
}
