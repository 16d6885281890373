/**
 * Draws steam on a canvas, frame by frame. The loop in startSteam adds puffs where the box is now,
 * ages them, drops the spent ones and paints the rest. A puff keeps its birthplace and random
 * traits, and its position, size and opacity follow from its age. After stopEmitting the last
 * puffs fade and the loop ends by itself; end cancels it at once.
 */
interface Puff {
  x: number
  y: number
  age: number
  life: number
  phase: number
  radius: number
}

const EVERY_MS = 90
const SHARPEST = 2

/** Soft puffs that rise from a box and sway. */
export function startSteam(canvas: HTMLCanvasElement, box: () => DOMRect | undefined) {
  const pen = canvas.getContext('2d')
  const scale = Math.min(devicePixelRatio || 1, SHARPEST)
  let puffs: Puff[] = []
  let isEmitting = true
  let owed = 0
  let before = 0
  let frame = 0

  function give(passed: number): void {
    const place = box()
    if (!isEmitting || !place) return
    // Carries the remainder over: five frames of 16 ms owe 80 and give nothing, the sixth makes
    // 96, gives one puff and leaves 6.
    for (owed += passed; owed >= EVERY_MS; owed -= EVERY_MS) {
      puffs.push({
        x: place.left + place.width * (0.3 + 0.4 * Math.random()),
        y: place.top + place.height * 0.42,
        age: 0,
        life: 1500 + 800 * Math.random(),
        phase: 2 * Math.PI * Math.random(),
        radius: place.width * 0.05,
      })
    }
  }

  function draw(now: number): void {
    // The cap keeps a long pause from ageing the puffs in one leap and giving a burst of new ones.
    const passed = before ? Math.min(now - before, 50) : 16
    before = now
    const { clientWidth, clientHeight } = canvas
    // Setting the size clears a canvas, so it is done just when the width has changed.
    if (canvas.width !== Math.round(clientWidth * scale)) {
      canvas.width = Math.round(clientWidth * scale)
      canvas.height = Math.round(clientHeight * scale)
    }
    give(passed)
    for (const puff of puffs) puff.age += passed
    puffs = puffs.filter(({ age, life }) => age < life)
    pen?.setTransform(scale, 0, 0, scale, 0, 0)
    pen?.clearRect(0, 0, clientWidth, clientHeight)
    for (const { x, y, age, life, phase, radius } of puffs) {
      const t = age / life
      const [atX, atY, size] = [x + 9 * Math.sin(phase + 5 * t), y - 110 * t, radius * (1 + 2.2 * t)]
      const cloud = pen?.createRadialGradient(atX, atY, 0, atX, atY, size)
      if (!pen || !cloud) break
      // The sine starts at 0, peaks at half the life and returns to 0, so puffs neither pop up nor
      // vanish suddenly.
      cloud.addColorStop(0, `rgb(255 255 255 / ${0.5 * Math.sin(Math.PI * t)})`)
      cloud.addColorStop(1, 'rgb(255 255 255 / 0)')
      pen.fillStyle = cloud
      pen.fillRect(atX - size, atY - size, size * 2, size * 2)
    }
    frame = isEmitting || puffs.length ? requestAnimationFrame(draw) : 0
  }
  frame = requestAnimationFrame(draw)

  return {
    stopEmitting: () => (isEmitting = false),
    end: () => cancelAnimationFrame(frame),
  }
}
