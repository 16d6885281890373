/** What the picture journeys run inside the page, without the app around it. */
export { createCropState } from '@/ui/media/crop-geometry'
export { cropToFile } from '@/ui/media/crop-to-file'
export { normalizePickedImage } from '@/ui/media/normalize-picked-image'
export { pickImage } from '@/ui/media/pick-image'
export { pickImages } from '@/ui/media/pick-images'
export { uploadImage } from '@/ui/media/upload-image'
