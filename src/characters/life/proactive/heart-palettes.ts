/*
 * Maps relationship groups to palettes and palettes to the colours of the heart. Both tables are
 * full Records, so a new group or palette fails type checking until it has an entry.
 */
import type { RelationshipGroupKey } from '@/characters/data/relationships'

export type ProactivePalette = 'milk-tea' | 'peach' | 'rival'

export const PROACTIVE_PALETTE_BY_RELATIONSHIP_GROUP: Record<RelationshipGroupKey, ProactivePalette> = {
  acquaintance: 'milk-tea',
  friendship: 'milk-tea',
  romance: 'peach',
  rivalry: 'rival',
  family: 'milk-tea',
  other: 'milk-tea',
}

/**
 * The order matters: drawHeart puts the first liquid colour near the surface and the last at the
 * bottom, and runs the light from upper left to lower right.
 */
type Colors = readonly [string, string, string]

/** What the heart fills with, and the light in it when it is nearly full. */
export const HEART_COLORS: Record<ProactivePalette, { liquid: Colors; light: Colors }> = {
  'milk-tea': {
    liquid: ['rgba(247,225,200,.67)', 'rgba(237,207,173,.76)', 'rgba(216,174,129,.78)'],
    light: ['rgba(255,249,239,.76)', 'rgba(255,242,223,.67)', 'rgba(236,207,173,.54)'],
  },
  peach: {
    liquid: ['rgba(255,227,212,.68)', 'rgba(252,204,181,.76)', 'rgba(239,170,143,.79)'],
    light: ['rgba(255,248,244,.76)', 'rgba(255,235,223,.67)', 'rgba(253,203,181,.55)'],
  },
  rival: {
    liquid: ['rgba(224,233,243,.70)', 'rgba(190,206,224,.78)', 'rgba(136,158,183,.80)'],
    light: ['rgba(248,252,255,.76)', 'rgba(232,241,251,.67)', 'rgba(182,201,225,.57)'],
  },
}
