/*
 * Lays a shining copy over the body meshes of one figure. follow gathers the meshes when the
 * figure changes and wraps each in a shell; on every call it then brings the shells' geometry,
 * matrix and visibility in line with their sources. The shells share one material and borrow the
 * geometries, so dispose releases the material alone.
 */
import { AdditiveBlending, BackSide, Color, Group, Mesh, type Object3D, ShaderMaterial } from 'three'
import type { Figure } from '../../engine/figures/figure'

const NO_GLOW = /head|hair|cranium|eye|prop/i
const isMesh = (node: Object3D): node is Mesh => (node as Mesh).isMesh === true

interface Shell {
  readonly mesh: Mesh
  readonly source: Mesh
}

/** The parts of a body that glow: not the head, and nothing that it holds or wears. */
function glowingMeshes(node: Object3D): Mesh[] {
  const { collisionPart, propId } = node.userData
  // An empty list cuts off the whole branch, so the children of a head or a held thing are left
  // out too.
  if (collisionPart === 'head' || propId || node.name === 'phone' || NO_GLOW.test(node.name)) return []
  // A mesh with a plain sphere geometry gets no shell, but its children are still searched.
  const own = isMesh(node) && node.geometry.type !== 'SphereGeometry' ? [node] : []
  return [...own, ...node.children.flatMap(glowingMeshes)]
}

function isShown(node: Object3D | null): boolean {
  // A shell isn't a child of its source and doesn't inherit its visibility, so the parents are
  // checked as well.
  for (let one = node; one; one = one.parent) if (!one.visible) return false
  return true
}

/** Light around a body: its own meshes once more, a little larger, seen from behind. */
export class PersonGlow {
  readonly group = new Group()
  private figure: Figure | null = null
  private shells: Shell[] = []
  /**
   * Points move out along the normal before the model matrix applies, so the rim scales with the
   * body. Only back faces are drawn, which leaves light around the outline.
   */
  private readonly material = new ShaderMaterial({
    uniforms: {
      uInflate: { value: 0.022 },
      uColor: { value: new Color(0xffe29a) },
      uIntensity: { value: 0.48 },
    },
    vertexShader: /* glsl */ `
uniform float uInflate;
void main() {
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position + normal * uInflate, 1.0);
}`,
    fragmentShader: /* glsl */ `
uniform vec3 uColor;
uniform float uIntensity;
void main() {
  gl_FragColor = vec4(uColor * uIntensity, 1.0);
}`,
    transparent: true,
    blending: AdditiveBlending,
    side: BackSide,
    depthWrite: false,
    toneMapped: false,
    fog: false,
  })

  constructor() {
    this.group.name = 'person-glow'
  }

  /** Lies around this body as it is now; null takes the light away. */
  follow(figure: Figure | null): void {
    // Meshes are collected only here: one that is added to the same figure later gets no shell
    // until the figure changes.
    if (figure !== this.figure) {
      this.group.clear()
      this.figure = figure
      this.shells = figure ? glowingMeshes(figure).map((source) => this.cover(source)) : []
    }
    this.group.visible = figure !== null
    for (const { mesh, source } of this.shells) {
      // Taken again on each call, since a source may have been given another geometry.
      mesh.geometry = source.geometry
      mesh.matrix.copy(source.matrixWorld)
      mesh.visible = isShown(source) && (source.geometry.getAttribute('position')?.count ?? 0) >= 8
    }
  }

  dispose(): void {
    this.group.clear()
    this.material.dispose()
  }

  private cover(source: Mesh): Shell {
    const mesh = new Mesh(source.geometry, this.material)
    mesh.userData.borrowsGeometry = true
    // The matrix is copied from the source, and an automatic update would overwrite it from the
    // shell's own position.
    mesh.matrixAutoUpdate = mesh.frustumCulled = false
    mesh.renderOrder = 9
    // Rays pass through the glow, so it can't be picked instead of the body.
    mesh.raycast = () => undefined
    this.group.add(mesh)
    return { mesh, source }
  }
}
