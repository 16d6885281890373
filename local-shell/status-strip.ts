/** In CSS pixels. */
export const STATUS_BAR_HEIGHT = 28

const strip = document.createElement('div')
strip.style.cssText = `position:fixed;inset:0 0 auto;height:${STATUS_BAR_HEIGHT}px;z-index:2147483646;
  display:flex;align-items:center;justify-content:space-between;padding:0 20px;box-sizing:border-box;
  font:600 13px system-ui;pointer-events:none;color:#1c1b19`
const time = document.createElement('span')
const battery = document.createElement('span')
battery.textContent = '▮ 82%'
strip.append(time, battery)

/** Android's status bar: the page runs beneath it. */
export function showStatusStrip(): void {
  const tick = () => (time.textContent = new Date().toTimeString().slice(0, 5))
  tick()
  setInterval(tick, 10_000)
  strip.setAttribute('aria-hidden', 'true')
  document.documentElement.append(strip)
}

/** The phone names a tone after the ground that it suits. */
export function setStatusTone(style: unknown): void {
  strip.style.color = style === 'DARK' ? '#fff' : '#1c1b19'
}
