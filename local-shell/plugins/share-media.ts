/*
 * Makes videos and saves pictures for the page with browser means. A video is composed in the
 * background: startCompose returns at once, and progress, the finished file or the failure arrive
 * later as events. The abort controller shared by the handlers ties those events to the newest
 * request. Saving fetches the file as a blob and hands it to the downloads, a picture first being
 * redrawn with a visible mark if the request wants one.
 */
import { composeVideo } from '../compose-video'
import { saveToDownloads } from '../owner-files'
import { phonePlugin } from '../phone-plugin'

/** The phone's album is the browser's folder for downloads. */
export default phonePlugin({
  name: 'ShareMedia',
  create({ emit }) {
    let composing = new AbortController()
    return {
      getCapabilities: () => ({ canCompose: 'MediaRecorder' in window, canSaveToAlbum: true }),
      startCompose(request) {
        // A new request ends the one before it, so two never report side by side.
        composing.abort()
        const { signal } = (composing = new AbortController())
        // Once its own signal is aborted a run falls silent, so a cancelled video sends neither
        // composeDone nor composeFailed.
        const tell = (event: string, data: Record<string, unknown>) => signal.aborted || emit(event, data)
        composeVideo(request, (percent) => tell('composeProgress', { percent }), signal).then(
          (video) => tell('composeDone', { videoPath: URL.createObjectURL(video) }),
          (error: unknown) => tell('composeFailed', { code: 'compose_failed', message: String(error) }),
        )
      },
      cancelCompose: () => composing.abort(),
      async saveToAlbum({ videoPath }) {
        const video = await fetch(String(videoPath))
        saveToDownloads(await video.blob(), `velmora-${Date.now()}.webm`)
      },
      async saveImageFromUrl({ url, explicitMark }) {
        const answer = await fetch(String(url))
        if (!answer.ok) return { saved: false }
        const picture = await answer.blob()
        const marked = explicitMark === true ? await markAsMadeByAi(picture) : picture
        // The ending comes from the blob's type: image/jpeg gives jpeg, image/svg+xml gives svg. A
        // marked picture is JPEG, whatever it was before.
        saveToDownloads(marked, `velmora-${Date.now()}.${marked.type.replace(/^image\/|\+.*$/g, '')}`)
        return { saved: true }
      },
    }
  },
})

async function markAsMadeByAi(picture: Blob): Promise<Blob> {
  const image = Object.assign(new Image(), { src: URL.createObjectURL(picture) })
  await image.decode()
  const { naturalWidth: width, naturalHeight: height } = image
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')
  if (!context) throw new Error('no canvas')
  context.drawImage(image, 0, 0)
  context.font = `${Math.round(width / 24)}px system-ui`
  context.textAlign = 'right'
  context.fillStyle = '#fff'
  context.shadowBlur = 6
  context.shadowColor = '#000'
  context.fillText('AI生成', width * 0.97, height * 0.97)
  return new Promise((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('not encoded'))), 'image/jpeg', 0.92),
  )
}
