import type { BufferGeometry, Material, Mesh, Object3D, Texture } from 'three'

type Resource = BufferGeometry | Material

/** A shared geometry or material outlives the nodes that use it. */
export function markShared<T extends Resource>(resource: T): T {
  resource.userData.shared = true
  return resource
}

const isShared = (resource: Resource): boolean => resource.userData.shared === true

const pageResources = new Set<Resource>()

/** For what is made once and used by every stage that the page shows. */
export function keepForPage<T extends Resource>(resource: T): T {
  pageResources.add(markShared(resource))
  return resource
}

/** Gives back what a graphics card holds of them, and with it the renderer that drew them. They stay usable. */
export function freePageResources(): void {
  for (const resource of pageResources) resource.dispose()
}

const geometries = new Map<string, BufferGeometry>()

/** One geometry for each key, kept for as long as the page lives. */
export function sharedGeometry<T extends BufferGeometry>(key: string, make: () => T): T {
  const known = geometries.get(key)
  if (known) return known as T
  const geometry = keepForPage(make())
  geometries.set(key, geometry)
  return geometry
}

const TEXTURES = ['map', 'normalMap', 'emissiveMap', 'roughnessMap', 'metalnessMap', 'alphaMap'] as const

function disposeMaterial(material: Material & Partial<Record<(typeof TEXTURES)[number], Texture | null>>) {
  if (isShared(material)) return
  for (const name of TEXTURES) material[name]?.dispose()
  material.dispose()
}

/** A mesh that shows another one's geometry says so by `borrowsGeometry`: its owner frees it. */
export function disposeObjectTree(root: Object3D): void {
  root.traverse((node) => {
    const { geometry, material } = node as Partial<Mesh>
    if (geometry && !isShared(geometry) && node.userData.borrowsGeometry !== true) geometry.dispose()
    for (const one of [material ?? []].flat()) disposeMaterial(one)
  })
}
