import { initQuality } from '../composer/quality/quality'
import { POSE_ACTIONS } from '../engine/actions/pose-actions'
import { runStage } from '../stage/run-stage'
import { showAction } from './show-action'

/** The stage alone, to turn it under a finger: `?id=scene-stroll&night`. */
const query = new URLSearchParams(location.search)
const root = document.querySelector<HTMLElement>('#stage-root')!
const choice = document.querySelector<HTMLSelectElement>('#action')!
for (const { id, label } of POSE_ACTIONS) choice.add(new Option(label, id))
choice.value = query.get('id') ?? 'scene-stroll'

function start() {
  initQuality(query.get('quality') ?? 'medium')
  const running = runStage(
    root,
    { nameA: '小满', nameB: '周屿', colorA: '#c3b2ce', colorB: '#5a5a64' },
    { orbitFraming: { fov: 36, fitMargin: 1.4 }, shotFromScreen: true },
  )
  showAction(running.stage, choice.value)
  running.api.setDezazNight(query.has('night'), { animate: false })
  Object.assign(window, { stageApi: running.api })
  return running
}

let { stage, api } = start()

function onTap(id: string, run: () => unknown): void {
  document.querySelector(`#${id}`)?.addEventListener('click', run)
}
choice.addEventListener('change', () => showAction(stage, choice.value))
onTap('night', () => api.setDezazNight(!api.getState().dezazNight))
onTap('view', () => api.setView(api.getState().view === 'orbit' ? 'selfie' : 'orbit'))
onTap('taller', () => api.setHeights(api.getState().heightA + 5, api.getState().heightB))
onTap('glow', () => {
  const isOn = stage.highlights?.person
  api.setPersonHighlight(isOn ? null : 'A')
  api.setHandMarker(isOn ? null : 'B', 'right')
})
onTap('shot', async () => {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(await api.exportBlob())
  link.download = 'couple.png'
  link.click()
  URL.revokeObjectURL(link.href)
})
onTap('again', () => {
  api.dispose()
  root.replaceChildren()
  ;({ stage, api } = start())
})
