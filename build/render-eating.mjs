// Makes the little film and the sound that play when food has arrived. Run it after changing the story:
//   node build/render-eating.mjs
import { existsSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { chromium } from '@playwright/test'

/**
 * Where both results land, as eating.mp4 and eating.wav; files of those names there are replaced.
 */
const folder = new URL('../src/apps/tarvo/eating/', import.meta.url)

/** Runs in the page: draws each moment and records what is drawn. */
async function record() {
  // Playwright sends this function to the page as source text, so it can use nothing declared
  // outside itself. The 4.8 seconds stand again in sound(), and the two must change together or
  // film and sound end apart.
  const [width, height, seconds] = [360, 640, 4.8]
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const pen = canvas.getContext('2d')
  const clamp = (value) => Math.min(1, Math.max(0, value))
  // Eases from 0 to 1 between two moments and stays at 0 before and at 1 after them. A quarter of
  // the way gives 0.0625 * 2.5 = 0.156, half gives 0.5. The movements in draw() are sums and
  // products of such shares.
  const smooth = (from, to, t) => {
    const share = clamp((t - from) / (to - from))
    return share * share * (3 - 2 * share)
  }
  const oval = (x, y, w, h, fill) => {
    pen.fillStyle = fill
    pen.beginPath()
    // An ellipse with a negative radius throws, hence the floor at 0. An end angle of 7 is more
    // than a full turn (6.28), so the outline closes.
    pen.ellipse(x, y, Math.max(0, w), Math.max(0, h), 0, 0, 7)
    pen.fill()
  }
  const line = (colour, thickness, draw) => {
    pen.strokeStyle = colour
    pen.lineWidth = thickness
    pen.lineCap = 'round'
    pen.beginPath()
    draw()
    pen.stroke()
  }
  const bites = ['#e5553f', '#7cab5f', '#f9b233', '#fffaf0', '#b9553a', '#f58f6c', '#fbd24e']

  // Paints the whole picture for moment t and keeps nothing from the call before, so a skipped or
  // repeated frame does no harm. The order of painting is the order of depth: shadow, body, face,
  // then bites and hearts in front.
  function draw(t) {
    pen.setTransform(1, 0, 0, 1, 0, 0)
    pen.fillStyle = '#fff3d2'
    pen.fillRect(0, 0, width, height)
    // The mouth stands at 0.12 until 1.7, reaches 1 at 3.5 and is back at 0 by 3.7, when chewing
    // begins.
    const open = 0.12 + 0.88 * smooth(1.7, 3.5, t) - smooth(3.5, 3.7, t)
    const chew = t > 3.7 ? Math.sin((t - 3.7) * 19) * (1 - smooth(4.2, 4.7, t)) : 0
    const rise = 1 - smooth(0, 0.55, t)
    const hop = Math.abs(Math.sin(t * 6)) * 10 * smooth(0.6, 0.9, t) * (1 - smooth(1.3, 1.7, t))
    // The body's middle starts at 740, below the canvas edge at 640, and has risen to 410 after
    // 0.55 seconds; hops lift it by 10 at most.
    const y = 410 + rise * 330 - hop
    oval(180, 548, 118 - hop * 2, 15, 'rgb(60 42 36 / 12%)')

    pen.save()
    // From here to the matching restore, coordinates count from the body's middle, so face and
    // limbs move and squash with it.
    pen.translate(180, y)
    pen.scale(1 + chew * 0.045, 1 - chew * 0.045 + open * 0.05)
    line('#f0c419', 30, () => {
      pen.moveTo(-104, 30)
      pen.quadraticCurveTo(-142, 0 - open * 46, -126, -20 - open * 60)
      pen.moveTo(104, 30)
      pen.quadraticCurveTo(142, 0 - open * 46, 126, -20 - open * 60)
    })
    oval(-48, 132, 30, 15, '#7a4e36')
    oval(48, 132, 30, 15, '#7a4e36')
    pen.fillStyle = '#fee15a'
    pen.beginPath()
    pen.roundRect(-116, -126, 232, 256, 104)
    pen.fill()
    oval(0, 84, 78, 34, '#fff0a8')
    line('#7cab5f', 9, () => {
      pen.moveTo(0, -126)
      pen.quadraticCurveTo(2, -150, 22, -160)
    })
    oval(32, -162, 17, 9, '#8fc071')

    const happy = t > 3.75
    for (const side of [-1, 1]) {
      if (happy) {
        line('#3c2a24', 8, () => {
          pen.moveTo(side * 50 - 13, -48)
          pen.quadraticCurveTo(side * 50, -66, side * 50 + 13, -48)
        })
      } else {
        oval(side * 50, -54, 11, 14, '#3c2a24')
        oval(side * 50 + 3, -60, 4, 5, '#ffffff')
      }
      oval(side * 78, -18, 18, 11, `rgb(244 130 110 / ${25 + 45 * smooth(3.6, 4, t)}%)`)
    }
    if (open > 0.04) {
      pen.save()
      pen.beginPath()
      pen.ellipse(0, 8, 26 + open * 34, 5 + open * 50, 0, 0, 7)
      pen.fillStyle = '#5c2b22'
      pen.fill()
      // The mouth's outline is still the current path and now limits what is drawn, so the tongue
      // can't spill over the face. The restore below lifts that limit again.
      pen.clip()
      oval(0, 16 + open * 44, 40, 10 + open * 18, '#ef7f6c')
      pen.restore()
    } else {
      line('#5c2b22', 8, () => {
        pen.moveTo(-18, 2)
        pen.quadraticCurveTo(0, 18 + chew * 6, 18, 2)
      })
    }
    pen.restore()

    bites.forEach((colour, at) => {
      // Each bite falls for 0.55 seconds and starts 0.21 after the one before: the first from 1.75
      // to 2.30, the seventh from 3.01 to 3.56, before the mouth has shut at 3.7.
      const fall = (t - 1.75 - at * 0.21) / 0.55
      if (fall <= 0 || fall >= 1) return
      const x = 180 + Math.sin(at * 2.3) * 90 * (1 - fall)
      const size = 21 * (1 - 0.45 * fall)
      // The squared share makes the fall speed up. At its end the height is -20 + y + 28 = y + 8,
      // the middle of the mouth, and x has closed in on 180.
      oval(x, -20 + fall * fall * (y + 28), size, size * 0.8, colour)
    })
    if (t > 3.9) {
      for (const [x, delay] of [
        [74, 0],
        [286, 0.14],
        [236, 0.3],
      ]) {
        const up = clamp((t - 3.9 - delay) / 0.85)
        if (up <= 0) continue
        pen.save()
        pen.globalAlpha = Math.sin(Math.PI * up)
        pen.translate(x, 270 - up * 80)
        pen.scale(1.5, 1.5)
        pen.fillStyle = '#ff8b7c'
        pen.fill(new Path2D('M0 12C-18 0-13-15-3-11L0-7L3-11C13-15 18 0 0 12Z'))
        pen.restore()
      }
    }
  }

  // The canvas holds a picture before its stream is taken and recording begins.
  draw(0)
  const recorder = new MediaRecorder(canvas.captureStream(30), {
    mimeType: 'video/mp4;codecs=avc1.42E01E',
    videoBitsPerSecond: 650_000,
  })
  const parts = []
  recorder.ondataavailable = ({ data }) => parts.push(data)
  // Set before the start, so that the event can't be missed. Started without an interval, the
  // recorder hands over its data on stopping and fires this event after it; only then is parts
  // complete.
  const stopped = new Promise((resolve) => (recorder.onstop = resolve))
  recorder.start()
  const start = performance.now()
  // Recording runs in real time, so this takes the film's full 4.8 seconds. The last step is drawn
  // at exactly that moment, however late its frame comes.
  await new Promise((resolve) => {
    const step = (now) => {
      const t = (now - start) / 1000
      draw(Math.min(t, seconds))
      if (t < seconds) requestAnimationFrame(step)
      else resolve()
    }
    requestAnimationFrame(step)
  })
  recorder.stop()
  await stopped
  const reader = new FileReader()
  reader.readAsDataURL(new Blob(parts))
  await new Promise((resolve) => (reader.onload = resolve))
  // Only values that can be serialised leave the page, so the film travels as the base64 text
  // behind the comma of a data URL.
  return String(reader.result).split(',')[1]
}

/** Falling bites, a gulp, some chewing and two contented notes. */
function sound() {
  const rate = 11_025
  // 52,920 samples of one byte each; the sizes in the header below, 36 + length and length, follow
  // from it.
  const length = Math.round(4.8 * rate)
  const file = Buffer.alloc(44 + length)
  file.write('RIFF', 0)
  file.writeUInt32LE(36 + length, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(rate, 24)
  file.writeUInt32LE(rate, 28)
  file.writeUInt16LE(1, 32)
  file.writeUInt16LE(8, 34)
  file.write('data', 36)
  file.writeUInt32LE(length, 40)
  // A sine that begins at zero, swells within 1/200 second so that it doesn't click, and falls to
  // about a third after each decay seconds.
  const note = (t, from, frequency, decay) =>
    t < from
      ? 0
      : Math.sin(2 * Math.PI * frequency * (t - from)) *
        Math.min(1, (t - from) * 200) *
        Math.exp((from - t) / decay)
  // A fixed seed gives the same noise on each run. The products stay far below 2^53, so the
  // arithmetic is exact.
  let seed = 1
  for (let n = 0; n < length; n++) {
    const t = n / rate
    seed = (seed * 48_271) % 2_147_483_647
    const noise = seed / 1_073_741_824 - 1
    // One pop for each of the seven bites, 0.04 seconds before it lands: the first at 2.26 for
    // 2.30. Moving the bites in draw() means moving these; gulp and crunches likewise follow the
    // mouth's closing and the chewing.
    const pops = [0, 1, 2, 3, 4, 5, 6].reduce(
      (sum, at) => sum + note(t, 2.26 + at * 0.21, 420 + at * 55, 0.05),
      0,
    )
    const gulp = t > 3.55 && t < 3.78 ? Math.sin(2 * Math.PI * (190 - 330 * (t - 3.55)) * t) * 0.8 : 0
    const crunch = [3.86, 4.02, 4.18, 4.34].reduce(
      (sum, at) => sum + (t > at && t < at + 0.07 ? noise * (1 - (t - at) / 0.07) * 0.35 : 0),
      0,
    )
    const end = note(t, 4.36, 784, 0.16) + note(t, 4.48, 1_046, 0.2)
    const value = Math.max(-1, Math.min(1, 0.45 * pops + gulp + crunch + 0.4 * end))
    // Samples of eight bits are unsigned with silence at 128. After the clamp they lie between 18
    // and 238, so none wraps around.
    file[44 + n] = Math.round(128 + 110 * value)
  }
  return file
}

const installed = '/usr/bin/chromium'
/**
 * MediaRecorder throws if its browser can't record the H.264 film asked for in record(), so the
 * browser chosen here matters.
 */
const browser = await chromium.launch(existsSync(installed) ? { executablePath: installed } : {})
const page = await browser.newPage()
await writeFile(new URL('eating.mp4', folder), Buffer.from(await page.evaluate(record), 'base64'))
await writeFile(new URL('eating.wav', folder), sound())
await browser.close()
