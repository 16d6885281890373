import {
  Color,
  MeshPhysicalMaterial,
  type MeshPhysicalMaterialParameters,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
} from 'three'

/**
 * The lamps are set for faces and clothes. A set takes less of their light, and a little more of
 * their warmth, so that it keeps its own colours behind the couple.
 */
const ROOM_TONE = new Color().setRGB(0.78, 0.725, 0.655)

/** Tone mapping makes deep colours shriller; this much of their grey takes it back. */
const CALM = 0.24

function roomColor(hex: number): Color {
  const color = new Color(hex)
  const grey = 0.2126 * color.r + 0.7152 * color.g + 0.0722 * color.b
  return color.lerp(new Color().setRGB(grey, grey, grey), CALM).multiply(ROOM_TONE)
}

/** Lives for one build: pieces of one colour share a material, so that they can be merged. */
let pool: Map<string, MeshStandardMaterial> | null = null

export function withMaterialPool<T>(build: () => T): T {
  pool = new Map()
  try {
    return build()
  } finally {
    pool = null
  }
}

export function sceneMaterial(
  color: number,
  roughness = 0.8,
  extra: MeshStandardMaterialParameters = {},
): MeshStandardMaterial {
  const key = `${color}|${roughness}|${JSON.stringify(extra)}`
  const material =
    pool?.get(key) ?? new MeshStandardMaterial({ color: roomColor(color), roughness, metalness: 0, ...extra })
  pool?.set(key, material)
  return material
}

export function fabricMaterial(
  color: number,
  roughness = 0.9,
  extra: MeshPhysicalMaterialParameters = {},
): MeshPhysicalMaterial {
  return new MeshPhysicalMaterial({
    // Its sheen gives back some of the light.
    color: roomColor(color).multiplyScalar(0.85),
    roughness,
    metalness: 0,
    sheen: 0.48,
    sheenColor: 0xfff6ea,
    sheenRoughness: 0.64,
    ...extra,
  })
}

/** What a polished black gives back of a bright room. */
const REFLECTED_ROOM = { emissive: 0x6a5a4e, emissiveIntensity: 0.22 }

export function lacquerMaterial(color: number, roughness = 0.2, metalness = 0.28): MeshPhysicalMaterial {
  return new MeshPhysicalMaterial({
    color,
    roughness,
    metalness,
    clearcoat: 0.85,
    clearcoatRoughness: 0.18,
    ...REFLECTED_ROOM,
  })
}
