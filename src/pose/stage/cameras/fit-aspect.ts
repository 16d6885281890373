/*
 * Sets the cameras' aspect so that the subject is centred in the part of the page that controls
 * leave free. The picture still fills the whole root, with more of the scene drawn behind the
 * controls.
 */
import type { PerspectiveCamera } from 'three'
import { queryInQualityRoot } from '../../composer/quality/quality-root'
import type { Stage } from '../stage'

export interface RootSize {
  readonly width: number
  readonly height: number
}

export const rootSize = ({ root }: Pick<Stage, 'root'>): RootSize => ({
  width: Math.max(1, root.clientWidth),
  height: Math.max(1, root.clientHeight),
})

/** Frames for the room above `covered` pixels of controls; the picture goes on below them. */
export function fitCameraAspect(
  camera: PerspectiveCamera,
  { width, height }: RootSize,
  covered: number,
): void {
  const free = Math.max(1, height - covered)
  // With a root of 400 by 800 and 200 covered, 600 are free: the aspect is 400 / 600, and the view
  // offset extends the picture down to 800. Up to 8 covered pixels count as none.
  if (covered > 8 && free < height - 0.5) {
    camera.aspect = width / free
    camera.setViewOffset(width, free, 0, 0, width, height)
  } else {
    camera.clearViewOffset()
    camera.aspect = width / height
  }
  camera.updateProjectionMatrix()
}

/** The pixels that the page's controls cover. */
const coveredHeight = ({ theme }: Pick<Stage, 'theme'>): number =>
  theme === 'legacy' ? 0 : (queryInQualityRoot('.controls')?.offsetHeight ?? 0)

export function fitAspects(stage: Stage): void {
  const [size, covered] = [rootSize(stage), coveredHeight(stage)]
  for (const camera of [stage.orbitCamera, stage.selfieCamera, stage.transitionCamera])
    fitCameraAspect(camera, size, covered)
}
