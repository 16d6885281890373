/*
 * Hands out one standard material per bicycle part through a cached helper; the paint colour
 * passed in reaches the frame alone, and the other parts keep fixed colours.
 */
import { cachedStandardMaterial } from '../accessories/cached-materials'

export const bicycleMaterials = (color: string) => ({
  frame: cachedStandardMaterial(color, { roughness: 0.36, metalness: 0.46 }),
  tyre: cachedStandardMaterial('#1A1A1C', { roughness: 0.94 }),
  tread: cachedStandardMaterial('#151517', { roughness: 0.95 }),
  rim: cachedStandardMaterial('#2A2C30', { roughness: 0.34, metalness: 0.5 }),
  disc: cachedStandardMaterial('#B8BCC0', { roughness: 0.28, metalness: 0.72 }),
  spoke: cachedStandardMaterial('#B8BCC2', { roughness: 0.34, metalness: 0.52 }),
  saddle: cachedStandardMaterial('#1E1E22', { roughness: 0.72 }),
  grip: cachedStandardMaterial('#26262A', { roughness: 0.82 }),
  bright: cachedStandardMaterial('#D0D4D8', { roughness: 0.24, metalness: 0.68 }),
  chrome: cachedStandardMaterial('#C5C8CC', { roughness: 0.18, metalness: 0.78 }),
  dark: cachedStandardMaterial('#1A1A1C', { roughness: 0.48, metalness: 0.28 }),
})

/**
 * Derived from the factory, so its keys double as the material names in the tube tables, and
 * renaming one breaks those at compile time.
 */
export type BicycleMaterials = ReturnType<typeof bicycleMaterials>
