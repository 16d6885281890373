/*
 * Offers a phone's camera and gallery by way of a file chooser. getPhoto settles first whether to
 * capture, from the source option or by asking the owner, and then takes the first file chosen;
 * chooseFromGallery takes them all. Both give pictures as object URLs.
 */
import { askWhich } from '../owner-choice'
import { askForFiles } from '../owner-files'
import { phonePlugin, type Options } from '../phone-plugin'

const CANCELLED = 'User cancelled photos app'

function photoOf(file: File) {
  const format = file.type.replace('image/', '')
  return { webPath: URL.createObjectURL(file), format, metadata: { format, size: file.size } }
}

async function wantsCamera(options: Options): Promise<boolean> {
  if (options.source !== 'PROMPT') return options.source === 'CAMERA'
  const entries = [options.promptLabelPhoto, options.promptLabelPicture].map(String)
  const at = await askWhich(String(options.promptLabelHeader), entries, String(options.promptLabelCancel))
  if (at < 0) throw new Error(CANCELLED)
  // Entry 0 carries the photo label and entry 1 the picture label, so only 1 asks for the camera.
  return at === 1
}

export default phonePlugin({
  name: 'Camera',
  create: () => ({
    async getPhoto(options) {
      const capture = await wantsCamera(options)
      const [file] = await askForFiles({ accept: 'image/*', capture, cancelled: CANCELLED })
      return file && photoOf(file)
    },
    async chooseFromGallery() {
      const files = await askForFiles({ accept: 'image/*', multiple: true, cancelled: CANCELLED })
      return { results: files.map(photoOf) }
    },
  }),
})
