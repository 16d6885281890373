/*
 * Renders the requested pictures one after another on a single shared stage and appends each to
 * the page as a captioned figure. Every picture reuses the same scene, so `addPicture` must copy
 * the drawing before the next pose. At the end the stage is released and `data-done` is set on the
 * root element.
 */
import { POSE_ACTIONS } from '@/pose/engine/actions/pose-actions'
import { PoseStage } from './pose-stage'
import { PROP_ACTIONS } from './prop-actions'
import { readSheetOptions } from './sheet-options'

/** Every action of the couple in a grid, for those who build them. */
const options = readSheetOptions(location.search)
const stage = new PoseStage(options)
const sheet = document.querySelector('main')!

async function addPicture(id: string, label: string) {
  const entry = document.createElement('figure')
  const caption = document.createElement('figcaption')
  caption.textContent = `${label} ${id}`
  entry.dataset.action = id
  entry.append(stage.draw(), caption)
  sheet.append(entry)
  await new Promise(requestAnimationFrame)
}

// Has to run before the loop: `showRest` doesn't take away a set that an earlier `show` added. An
// empty list of ids leaves this picture out.
if (options.ids.includes('rest')) {
  stage.showRest()
  await addPicture('rest', '')
}
for (const action of options.props ? PROP_ACTIONS : POSE_ACTIONS) {
  if (options.ids.length > 0 && !options.ids.includes(action.id)) continue
  const done = stage.show(action)
  await addPicture(action.id, done ? action.label : `${action.label} (refused)`)
}
stage.dispose()
document.documentElement.dataset.done = 'true'
