import { type PerspectiveCamera, Vector3 } from 'three'
import type { Stage } from '../stage'
import { placeLabelsUnderParasol } from './labels-under-parasol'

const onOff = (isOn: boolean): string => (isOn ? 'on' : 'off')

/** Shows of each tag what is switched on. */
export function showLabels(stage: Stage, { animate = true } = {}): void {
  const { labels, nameLabelsVisible, heightLabelsVisible, root } = stage
  for (const label of Object.values(labels)) {
    const isVisible = nameLabelsVisible || heightLabelsVisible
    // What fades out keeps its last words.
    if (isVisible) label.setSections(nameLabelsVisible, heightLabelsVisible)
    label.setVisible(isVisible, animate)
  }
  root.dataset.nameLabels = onOff(nameLabelsVisible)
  root.dataset.heightLabels = onOff(heightLabelsVisible)
}

/** Puts the tags over the heads for one picture, `pixelHeight` high. */
export function placeLabels(stage: Stage, now: number, camera: PerspectiveCamera, pixelHeight: number): void {
  const { labels, pose } = stage
  const { view } = camera
  const fullHeight = view?.enabled ? (pixelHeight * view.fullHeight) / view.height : pixelHeight
  for (const { userData } of [pose.personA, pose.personB]) {
    const anchor = userData.tagAnchor.getWorldPosition(new Vector3())
    labels[userData.id].update(now, anchor, camera, fullHeight)
  }
  placeLabelsUnderParasol(stage, camera)
}
