/*
 * Puts a notice into the quality root where WebGL 2 is missing and hides the splash. The notice is
 * built once and found again by its id, so repeated calls show the same one.
 */
import { displayText } from '@/platform/display/display-text'
import { getQualityRoot, queryInQualityRoot } from './quality-root'

/** Says, in place of the stage, that this browser can't draw it. */
export function showWebGLMessage(): void {
  if (typeof document === 'undefined') return
  console.info('[quality] no WebGL 2, the notice shows instead of the stage')
  const root = getQualityRoot()
  const notice = queryInQualityRoot('#webgl-missing') ?? root.appendChild(createNotice())
  notice.hidden = false
  // Set although no scene was drawn: the notice is the final state of the page here.
  root.dataset.sceneReady = 'true'
  const splash = queryInQualityRoot('#boot-splash')
  if (splash) splash.hidden = true
}

function createNotice(): HTMLElement {
  // Built detached and complete, so it enters the page in one step when the caller appends it.
  const notice = document.createElement('div')
  notice.id = 'webgl-missing'
  notice.setAttribute('role', 'alert')
  const card = document.createElement('div')
  card.className = 'compat-card'
  const title = document.createElement('strong')
  title.textContent = displayText('这个浏览器还不能运行 3D 预览')
  const advice = document.createElement('p')
  advice.textContent = displayText(
    '需要支持 WebGL 2 的浏览器。请升级到 iOS 15 或以上的 Safari，或使用较新的 Chrome / 微信内置浏览器。',
  )
  card.append(title, advice)
  notice.append(card)
  return notice
}
