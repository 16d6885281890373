/*
 * Runs one interactive stage on a page with a few buttons for trying it out. The address gives the
 * first action, the quality and the night look, and the list of actions is filled before a choice
 * is made from it. `start` can run again, so the handlers read the `stage` variable at the moment
 * of the tap and reach the newest stage.
 */
import { initQuality } from '../composer/quality/quality'
import { POSE_ACTIONS } from '../engine/actions/pose-actions'
import { createPoseStage } from '../stage/create-pose-stage'

/** The stage alone, to turn it under a finger: `?id=scene-stroll&night`. */
const query = new URLSearchParams(location.search)
const root = document.querySelector<HTMLElement>('#stage-root')!
const choice = document.querySelector<HTMLSelectElement>('#action')!
for (const { id, label } of POSE_ACTIONS) choice.add(new Option(label, id))
// A select accepts only a value among its options, so this has to follow the loop.
choice.value = query.get('id') ?? 'scene-stroll'

function start() {
  initQuality(query.get('quality') ?? 'medium')
  const stage = createPoseStage(
    root,
    { nameA: '小满', nameB: '周屿', colorA: '#c3b2ce', colorB: '#5a5a64' },
    { orbitFraming: { fov: 36, fitMargin: 1.4 }, shotFromScreen: true },
  )
  // Taken from the list and not from the address, so a restart keeps the action chosen last.
  stage.setPosePreset(choice.value)
  stage.setDezazNight(query.has('night'), { animate: false })
  Object.assign(window, { stageApi: stage })
  return stage
}

let stage = start()
let isHighlighted = false

function onTap(id: string, run: () => unknown): void {
  document.querySelector(`#${id}`)?.addEventListener('click', run)
}
choice.addEventListener('change', () => stage.setPosePreset(choice.value))
onTap('night', () => stage.setDezazNight(!stage.getState().dezazNight))
onTap('view', () => stage.setView(stage.getState().view === 'orbit' ? 'selfie' : 'orbit'))
onTap('edit', () => stage.setEditMode(!stage.getState().editMode))
// Heights are centimetres; each tap adds 5 to A and passes B's on unchanged.
onTap('taller', () => stage.setHeights(stage.getState().heightA + 5, stage.getState().heightB))
onTap('glow', () => {
  isHighlighted = !isHighlighted
  stage.setPersonHighlight(isHighlighted ? 'A' : null)
  stage.setHandMarker(isHighlighted ? 'B' : null, 'right')
})
onTap('shot', async () => {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(await stage.exportBlob())
  link.download = 'couple.png'
  link.click()
  // Frees the blob, which the object URL would otherwise keep in memory.
  URL.revokeObjectURL(link.href)
})
onTap('again', () => {
  stage.dispose()
  root.replaceChildren()
  stage = start()
})
