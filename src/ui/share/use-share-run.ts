/*
 * Follows the share session: each opened request resets the shared `run` state, is checked, and is
 * composed on the phone, whose events then fill in `run`. Every request has its own abort signal,
 * which keeps results of an ended one out of the state of the next. `save` works on the finished
 * video and closes the session, which may bring up a waiting request.
 */
import { reactive, watch } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { newClientId } from '@/platform/client-ids'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { loadShareTemplates, postShareEvent } from './share-api'
import {
  cancelShareCompose,
  getShareMediaCapabilities,
  saveComposedVideoToAlbum,
  startShareCompose,
  subscribeShareCompose,
  validateShareCompose,
} from './share-media'
import { closeShareSession, shareSession, type ShareRequest } from './share-session'
import { findShareTemplateForScene, SHARE_METHOD_SAVE, shareTemplateSupportsMethod } from './share-templates'

const idle = () => ({
  compose: null as ShareRequest['compose'] | null,
  percent: 0,
  videoPath: '',
  error: '',
  templateKey: '',
  composing: false,
  saving: false,
})

/** Has the phone compose a video for every opened share session, and saves it when asked. */
export function useShareRun() {
  const run = reactive({ ...idle(), serial: 0 })

  watch(
    shareSession,
    (request, _former, onCleanup) => {
      // A closing sheet keeps what it shows while it leaves.
      if (!request) return
      // `idle` has no `serial`, so the number survives the reset and grows by one with every
      // request.
      Object.assign(run, idle(), { compose: request.compose, serial: run.serial + 1 })
      const ended = new AbortController()
      // Vue runs the cleanup when the session changes, also to null, and when the watcher stops.
      onCleanup(() => ended.abort())
      compose(request, ended.signal).catch((error: unknown) => {
        if (!ended.signal.aborted) fail(errorSentence(error, '视频生成失败'))
      })
    },
    { immediate: true },
  )

  function fail(text: string): void {
    run.error = text
    run.composing = false
  }

  async function compose({ compose: parts, sceneKey }: ShareRequest, ended: AbortSignal): Promise<void> {
    if (validateShareCompose(parts)) throw new Error('这条留言还不能分享')
    const { canCompose } = await getShareMediaCapabilities()
    if (!canCompose) throw new Error('当前版本还不支持分享')
    const templates = await loadShareTemplates().catch(() => {
      throw new Error('分享配置读取失败')
    })
    const template = findShareTemplateForScene(templates, sceneKey)
    if (!template || !shareTemplateSupportsMethod(template, SHARE_METHOD_SAVE))
      throw new Error('当前不能分享')
    // The session may have ended during the awaits above. An already aborted signal never fires
    // `abort` again, so subscribing now would leave the listeners on. No await may come between
    // this check and `addEventListener`.
    if (ended.aborted) return
    const stopListening = subscribeShareCompose({
      onProgress: (percent) => void (ended.aborted || (run.percent = percent)),
      onDone(videoPath) {
        if (!ended.aborted) Object.assign(run, { videoPath, percent: 100, composing: false })
      },
      onFailed: () => void (ended.aborted || fail('视频生成失败')),
    })
    ended.addEventListener('abort', () => {
      stopListening()
      // After success or failure `composing` is false, and there is nothing left to cancel.
      if (run.composing) cancelShareCompose().catch(ignored)
    })
    // Set before the start, so that closing during the start still cancels, and so that an early
    // `onDone` isn't overwritten with `composing: true`.
    Object.assign(run, { templateKey: template.key, composing: true })
    await startShareCompose({
      ...parts,
      templateKey: template.key,
      captionLines: [...parts.captionLines],
    }).catch(() => {
      throw new Error('视频生成失败')
    })
  }

  async function save(): Promise<void> {
    const request = shareSession.value
    // Also stops a second tap while the first save is running.
    if (!request || !run.videoPath || run.saving || run.composing) return
    Object.assign(run, { error: '', saving: true })
    try {
      await saveComposedVideoToAlbum(run.videoPath)
    } catch (error) {
      // Another session has taken over `run`, or none is open, so this failure must not show
      // there. `openShareSession` stores a fresh copy, so identity tells even equal requests
      // apart.
      if (request !== shareSession.value) return
      const isMissing = error instanceof Error && error.message === 'plugin_unavailable'
      Object.assign(run, { error: isMissing ? '当前版本还不支持保存' : '保存失败', saving: false })
      return
    }
    // Not awaited: the video is already in the album, so a failed report is only logged.
    postShareEvent({
      templateKey: run.templateKey,
      sceneKey: request.sceneKey,
      sourceId: request.sourceId,
      method: SHARE_METHOD_SAVE,
      clientEventId: newClientId(),
    }).catch(ignored)
    showCwGlobalToast('已保存')
    // If the user closed the sheet during the save, closing again would hit the request that came
    // after.
    if (request === shareSession.value) closeShareSession()
  }

  return { run, save }
}

const ignored = (error: unknown): void => console.debug('[cw-share]', error)
