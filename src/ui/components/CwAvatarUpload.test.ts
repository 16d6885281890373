/*
 * Takes CwAvatarUpload from the click through picking, cropping and confirming, with the picker,
 * the decoder and the normalising step mocked. One test follows a single button, so its later
 * counts of events build on the earlier steps.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import FixedAspectCropScreen from '@/ui/media/FixedAspectCropScreen.vue'
import { normalizePickedImage } from '@/ui/media/normalize-picked-image'
import CwAvatarUpload from './CwAvatarUpload.vue'

const picked = new File(['x'], 'me.heic', { type: 'image/heic' })
vi.mock('@/ui/media/pick-image', () => ({ pickImage: async () => picked }))
vi.mock('@/ui/media/normalize-picked-image')
// No real decoding takes place: whatever is picked measures 30 by 20.
vi.mock('@/ui/media/decode-image', () => ({
  decodeImage: async () => ({ width: 30, height: 20, release: () => undefined }),
}))

test('a picture is cut out by hand; what fails leaves it there to try again', async () => {
  const released = vi.spyOn(URL, 'revokeObjectURL')
  vi.mocked(normalizePickedImage).mockImplementation(async (file) => file)
  const button = mount(CwAvatarUpload)
  // A real pause of 5 ms, long enough for the chain of mocked promises to finish.
  const settled = () => new Promise((resolve) => setTimeout(resolve, 5))
  const crop = () => button.findComponent(FixedAspectCropScreen)

  await button.get('button').trigger('click')
  await settled()
  expect(crop().props()).toMatchObject({ imageWidth: 30, exportFileName: 'me.jpg', frameShape: 'circle' })
  // Back is pressed while an export runs and must not close the crop screen, which the confirm
  // below still needs.
  crop().vm.$emit('update:exporting', true)
  crop().vm.$emit('back')
  crop().vm.$emit('update:exporting', false)
  // The picked file has been normalised by now, so this failure hits the cropped one.
  vi.mocked(normalizePickedImage).mockRejectedValueOnce(new Error('image_compress_failed'))
  crop().vm.$emit('confirm', new File(['x'], 'me.jpg'))
  await settled()
  expect(button.emitted('error')).toEqual([['图片处理失败，请换一张']])
  // After the failure the screen stays and its object URL is still alive; after the success below
  // it is gone and the URL is released once.
  expect([crop().exists(), released.mock.calls.length]).toEqual([true, 0])

  crop().vm.$emit('confirm', new File(['x'], 'me.jpg', { type: 'image/jpeg' }))
  await settled()
  expect(button.emitted('pick')).toMatchObject([[{ name: 'me.jpg', type: 'image/jpeg' }]])
  expect([crop().exists(), released.mock.calls.length]).toEqual([false, 1])

  await button.setProps({ skipCrop: true })
  await button.get('button').trigger('click')
  await settled()
  // Without cropping the picked file itself is handed on, as the second pick.
  expect(button.emitted('pick')?.[1]).toEqual([picked])
  await button.setProps({ pickOnClick: false })
  await button.get('button').trigger('click')
  // A single press in all: the earlier clicks, which opened the picker, emitted none.
  expect(button.emitted('press')).toHaveLength(1)
})
