/*
 * Swaps the scene for a two-colour picture of the heads and back again. putOnMasks records each
 * drawn node and the background before it changes them, and paintHeadMasks keeps that record in
 * stage.headMasks until it is told to restore. A record on the stage means that the masks are on.
 */
import { Color, type Material, type Mesh, MeshBasicMaterial, type Object3D } from 'three'
import type { Stage } from '../stage'

export interface HeadMasks {
  readonly background: Stage['scene']['background']
  readonly nodes: readonly {
    readonly node: Mesh
    readonly visible: boolean
    readonly material: Material | Material[]
  }[]
  readonly masks: readonly Material[]
}

/** What draws by itself; hiding it mustn't hide its children. */
const isDrawn = (node: Object3D): node is Mesh => 'material' in node

function putOnMasks(stage: Stage): HeadMasks {
  const { scene, pose } = stage
  const nodes: HeadMasks['nodes'][number][] = []
  scene.traverse((node) => {
    if (isDrawn(node)) nodes.push({ node, visible: node.visible, material: node.material })
  })
  const backup = { background: scene.background, nodes }
  scene.background = new Color(0)
  // Without tone mapping and fog the colours come out plain, so the two heads can be told apart by
  // channel.
  const masks = [0xff0000, 0x00ff00].map(
    (color) => new MeshBasicMaterial({ color, toneMapped: false, fog: false }),
  )
  const heads = [pose.personA, pose.personB].map(({ userData }) => userData.head)
  // Groups keep their visibility, because three.js skips everything below an invisible node.
  for (const { node } of nodes) node.visible = false
  heads.forEach((head, index) =>
    head.traverse((node) => {
      if (!isDrawn(node)) return
      node.visible = true
      node.material = masks[index]
    }),
  )
  return { ...backup, masks }
}

/** Shows nothing but the two heads, A's in red and B's in green, to measure where they are in the picture. */
export function paintHeadMasks(stage: Stage, isOn: boolean): void {
  const { headMasks, scene } = stage
  if (isOn) {
    // Switching on twice keeps the first record; a second one would save the masks as the original
    // materials.
    stage.headMasks ??= putOnMasks(stage)
    return
  }
  if (!headMasks) return
  scene.background = headMasks.background
  for (const { node, visible, material } of headMasks.nodes) Object.assign(node, { visible, material })
  for (const mask of headMasks.masks) mask.dispose()
  stage.headMasks = null
}
