/*
 * Tests the picture code in a real browser: decoding, shrinking, cropping, picking, uploading and
 * viewing. The code is bundled once in memory before the tests; openMedia then puts it into a bare
 * page, where the tests call it through evaluate. Two tests use the app's own screens instead, for
 * a refused file and for the viewer. Pictures are drawn on a canvas, so their size and the colours
 * of their corners are known beforehand.
 */
import { fileURLToPath } from 'node:url'
import { expect, test, type FileChooser, type Page } from '@playwright/test'
import { build } from 'vite'
import type * as Media from './media-in-page'
import { newUser } from './fixtures'

/**
 * Gives the types only. The value exists in the page, as the global that the bundle creates under
 * its library name, so it can be used only inside evaluate.
 */
declare const media: typeof Media

const path = (name: string): string => fileURLToPath(new URL(name, import.meta.url))
let code = ''

test.beforeAll(async () => {
  // Nothing is written to disk. The iife format yields a single plain script, which can be added
  // to a page as text.
  const built = await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    resolve: { alias: { '@': path('../src') } },
    define: { 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      minify: false,
      lib: { entry: path('./media-in-page.ts'), formats: ['iife'], name: 'media' },
    },
  })
  // Vite may return one output, a list of them or a watcher. Flattening covers the first two, and
  // the check for output rules out the third.
  const [output] = [built].flat()
  code = output && 'output' in output ? output.output[0].code : ''
})

/** A page of the own origin that holds nothing but the picture code. */
async function openMedia(page: Page): Promise<void> {
  // The script goes in after the navigation, because a new document starts without the media
  // global.
  await page.goto('/app/version.json')
  await page.addScriptTag({ content: code })
}

/** Blue with a green upper left corner; a PNG is clear except for that corner. */
async function draw(page: Page, width: number, height: number, type = 'image/jpeg'): Promise<Buffer> {
  // What crosses between test and page is serialised, so the picture travels as base64 text,
  // without the data URL's prefix.
  const base64 = await page.evaluate(
    ([w, h, mime]) => {
      const canvas = Object.assign(document.createElement('canvas'), { width: w, height: h })
      const context = canvas.getContext('2d')!
      context.fillStyle = '#00f'
      if (mime === 'image/jpeg') context.fillRect(0, 0, w, h)
      context.fillStyle = '#0f0'
      context.fillRect(0, 0, w / 4, h / 4)
      return canvas.toDataURL(mime).split(',')[1]!
    },
    [width, height, type] as const,
  )
  return Buffer.from(base64, 'base64')
}

/** As a phone writes a photo that was taken upright: the camera's rows, and a note to turn them. */
function turnedByQuarter(jpeg: Buffer): Buffer {
  const note = 'ffe1002245786966000049492a000800000001001201030001000000' + '06000000' + '00000000'
  // A JPEG begins with a two-byte start marker, so the note is put right behind it. The pixels
  // stay as they were.
  return Buffer.concat([jpeg.subarray(0, 2), Buffer.from(note, 'hex'), jpeg.subarray(2)])
}

/** Size and the colours of the upper left, upper right and lower right corner of what becomes of a picture. */
function normalized(page: Page, picture: Buffer, maxEdge?: number) {
  return page.evaluate(
    async ([base64, edge]) => {
      const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0))
      // The name has two dots on purpose: only the last ending may be replaced, so a.b.png becomes
      // a.b.jpg.
      const file = await media.normalizePickedImage(new File([bytes], 'a.b.png'), { maxEdge: edge })
      const { width, height } = await createImageBitmap(file)
      const canvas = Object.assign(document.createElement('canvas'), { width, height })
      const context = canvas.getContext('2d')!
      context.drawImage(await createImageBitmap(file), 0, 0)
      // Turns red, green, blue and alpha into one digit each, 1 above 127 and 0 otherwise, so
      // small losses from JPEG do not matter. Pure green reads 0101, blue 0011 and white 1111.
      const colourAt = (x: number, y: number) =>
        [...context.getImageData(x, y, 1, 1).data].map((part) => (part > 127 ? 1 : 0)).join('')
      // Reads the third pixel in from each side, so that the outermost ones do not decide.
      const corners = [colourAt(2, 2), colourAt(width - 3, 2), colourAt(width - 3, height - 3)]
      return { name: file.name, type: file.type, size: `${width}x${height}`, corners }
    },
    [picture.toString('base64'), maxEdge] as const,
  )
}

test('every picture leaves as an upright JPEG of bounded size, clear parts on white', async ({ page }) => {
  await openMedia(page)
  const [green, blue, white] = ['0101', '0011', '1111']
  const photo = await draw(page, 4000, 3000)
  const sticker = await draw(page, 400, 400, 'image/png')
  const jpeg = { name: 'a.b.jpg', type: 'image/jpeg' }
  // Without a limit of its own the longer edge is held to 2048: 4000 by 3000 becomes 2048 by 3000
  // × 2048 / 4000 = 1536.
  expect(await normalized(page, photo)).toEqual({ ...jpeg, size: '2048x1536', corners: [green, blue, blue] })
  // Upright, the photo measures 3000 by 4000, and a limit of 1000 makes it 750 by 1000. The
  // quarter turn carries the green corner from the upper left to the upper right.
  expect(await normalized(page, turnedByQuarter(photo), 1000)).toEqual({
    ...jpeg,
    size: '750x1000',
    corners: [blue, green, blue],
  })
  // A picture smaller than the limit keeps its size. Its clear parts must come out white, since
  // JPEG has no transparency.
  expect(await normalized(page, sticker)).toEqual({
    ...jpeg,
    size: '400x400',
    corners: [green, white, white],
  })
  await expect(normalized(page, Buffer.from('no picture'))).rejects.toThrow('image_decode_failed')

  // A ratio of 1 asks for a square crop, and maxEdge bounds it: 1024 by 1024, although the photo
  // is wider than it is high.
  const middle = await page.evaluate(async (source) => {
    const image = Object.assign(new Image(), { src: `data:image/jpeg;base64,${source}` })
    await image.decode()
    const sizes = { imageWidth: 4000, imageHeight: 3000, stageWidth: 390, stageHeight: 700, aspectRatio: 1 }
    const file = await media.cropToFile(image, media.createCropState(sizes), 'me.jpg', { maxEdge: 1024 })
    const { width, height } = await createImageBitmap(file)
    return [file.name, width, height]
  }, photo.toString('base64'))
  expect(middle).toEqual(['me.jpg', 1024, 1024])
})

test('nine photos arrive at once, and an upload can be stopped and made again', async ({ page }) => {
  const { headers, userId } = await newUser(page)
  await openMedia(page)
  const photo = await draw(page, 1600, 1200)
  // Bytes behind the end of a JPEG do not change the picture, so this is the same photo in a file
  // more than 12 MiB larger.
  const large = Buffer.concat([photo, Buffer.alloc(12 * 1024 * 1024)])
  // Index 0 counts as false, so the first file is the large one and the other eight are the plain
  // photo.
  const files = Array.from({ length: 9 }, (_, at) => ({
    name: `${at}.jpg`,
    mimeType: 'image/jpeg',
    buffer: at ? photo : large,
  }))
  const chooser = page.waitForEvent('filechooser')
  // Not awaited here, because it ends only once files have been chosen and uploaded; waiting at
  // this point would block the very lines that choose them.
  const uploading = page.evaluate(async () => {
    const picked = await media.pickImages({ limit: 9 })
    return Promise.all(picked.map((file) => media.uploadImage(file)))
  })
  await (await chooser).setFiles(files)
  const uploaded = await uploading
  // Eight of the files hold the same bytes, yet each upload must get a key of its own.
  expect(new Set(uploaded.map(({ objectKey }) => objectKey)).size).toBe(9)
  for (const { objectKey, url } of uploaded) {
    expect(objectKey).toMatch(new RegExp(`^corvane/${userId}/`))
    const stored = await page.request.get(url)
    expect(stored.headers()).toMatchObject({
      'content-type': 'image/jpeg',
      'x-content-type-options': 'nosniff',
    })
  }

  const again = await page.evaluate(async (base64) => {
    const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0))
    const file = new File([bytes], 'photo.jpg', { type: 'image/jpeg' })
    const stop = new AbortController()
    // The first report of progress aborts the upload, and the catch turns the rejection into its
    // name. Had the upload gone through, stopped would hold its result and the comparison would
    // fail.
    const stopped = await media
      .uploadImage(file, 'image', { signal: stop.signal, onProgress: () => stop.abort() })
      .catch((error: Error) => error.name)
    const shares: number[] = []
    // The same File object is sent again, so the aborted attempt must not have spoilt it. The last
    // share reported has to be 100.
    const { objectKey } = await media.uploadImage(file, 'image', {
      onProgress: (share) => shares.push(share),
    })
    return { stopped, last: shares.at(-1), objectKey }
  }, photo.toString('base64'))
  expect(again).toMatchObject({ stopped: 'AbortError', last: 100 })

  const remove = () =>
    page.request.delete('/v1/media/object', { headers, data: { objectKey: again.objectKey } })
  // The entries are evaluated in order, so the second removal starts after the first has answered:
  // 204 for the object that was there, then 404 because it is gone.
  expect([(await remove()).status(), (await remove()).status()]).toEqual([204, 404])
})

test('a text that calls itself a picture is refused in words', async ({ page }) => {
  // Registered without a persona, so the app opens on the form that has the portrait field.
  const account = {
    username: `u${crypto.randomUUID().slice(0, 12)}`,
    password: 'warm paper 1',
    deviceId: 'd',
  }
  const { accessToken, user } = await (await page.request.post('/v1/auth/register', { data: account })).json()
  const session = JSON.stringify({ accessToken, userId: user.id })
  await page.addInitScript((stored) => localStorage.setItem('corvane_auth_v1', stored), session)
  await page.goto('/app/')
  const choose = async () => {
    const chooser = page.waitForEvent('filechooser')
    await page.getByLabel('上传头像').click()
    return chooser
  }
  const refusal = page.getByText('图片无法读取，请换一张图片')
  // Cancelling must take the file input out of the document and show no complaint.
  await (await choose()).element().dispatchEvent('cancel')
  await expect(page.locator('input[type=file]')).toHaveCount(0)
  await expect(refusal).toBeHidden()
  // Name and type both claim a JPEG, so only an attempt to decode the content can tell that it is
  // none.
  const text = { name: 'me.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('no picture') }
  await (await choose()).setFiles(text)
  await expect(refusal).toBeVisible()
})

test('whoever cancels has picked nothing, and nothing has failed', async ({ page }) => {
  await openMedia(page)
  // Started before the picker is called, because evaluate returns only after the cancel event has
  // been sent. Picking one picture then gives null, picking several an empty list.
  const cancel = async (chooser: Promise<FileChooser>) => (await chooser).element().dispatchEvent('cancel')
  const cancelled = cancel(page.waitForEvent('filechooser'))
  expect(await page.evaluate(() => media.pickImage())).toBeNull()
  await cancelled
  const cancelledAgain = cancel(page.waitForEvent('filechooser'))
  expect(await page.evaluate(() => media.pickImages())).toEqual([])
  await cancelledAgain
})

test('the viewer turns pages, zooms by wheel, and goes when pulled down or by Escape', async ({ page }) => {
  const { userId } = await newUser(page)
  // The order of sending is the order in the viewer: app first, brand next. That is why a pull to
  // the left leads from app to brand, and the left arrow key back.
  for (const name of ['app', 'brand']) {
    const metadata = { imageUrl: `/app/${name}-icon.png` }
    await page.request.post('/local/chat/say', { data: { userId, messageKind: 'image', metadata } })
  }
  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  const viewer = page.getByRole('dialog', { name: '聊天图片' })
  const photo = viewer.locator('.chat-image-preview-img')
  const open = () => page.locator('.side-npc img[src*="app-icon"]').click()
  // Drags from a fixed point by the given distance, in five steps, so that the viewer sees a
  // movement and not one jump.
  const pull = async (dx: number, dy: number) => {
    await page.mouse.move(195, 400)
    await page.mouse.down()
    await page.mouse.move(195 + dx, 400 + dy, { steps: 5 })
    await page.mouse.up()
  }
  const width = async () => (await photo.boundingBox())!.width

  await open()
  await expect(photo).toHaveAttribute('src', /app-icon/)
  await pull(-120, 0)
  await expect(photo).toHaveAttribute('src', /brand-icon/)
  await page.keyboard.press('ArrowLeft')
  await expect(photo).toHaveAttribute('src', /app-icon/)

  const whole = await width()
  // Turning the wheel by 300 has to double the width. Zero digits of precision allow a difference
  // of less than half a pixel.
  await page.mouse.wheel(0, -300)
  await expect.poll(width).toBeCloseTo(2 * whole, 0)
  // Twice as far back as the way in, yet the picture must stop at its original width and not
  // shrink below it.
  await page.mouse.wheel(0, 600)
  await expect.poll(width).toBeCloseTo(whole, 0)

  // A pull of 40 pixels down is too short to close the viewer; one of 200 closes it.
  await pull(0, 40)
  await expect(viewer).toBeVisible()
  await pull(0, 200)
  await expect(viewer).toBeHidden()
  await open()
  await expect(viewer).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(viewer).toBeHidden()
  await expect(page.getByPlaceholder('发送消息...')).toBeVisible()
})
