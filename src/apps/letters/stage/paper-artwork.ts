/*
 * Supplies the line drawings for a letter's paper, chosen by skin key. The drawings are SVG path
 * data kept in one table, with two of them named because they also serve as fallbacks.
 * `paperArtworkOf` looks in the table first and otherwise picks a fallback by the kind of skin, so
 * a caller gets a drawing for an unknown key too.
 */
import { RELATIONSHIP_INVITE_SKIN_KEYS } from '@/ui/letters/letter-skins'

/** Lines that belong to a skin: one above the text, one large and faint behind it. */
export interface PaperArtwork {
  /** In a box of 96 by 24. */
  letterhead: string
  /** In a box of 180 by 132. */
  watermark: string
}

/**
 * Used twice: as the entry for `normal_cotton` and as the fallback for keys that are neither in
 * the table nor among the invitation skins. A change here shows in both places.
 */
const COTTON: PaperArtwork = {
  letterhead:
    'M4 16C24 20 48 6 92 11M26 16c2-7 8-9 13-8-2 5-7 8-13 8M50 11c4 6 10 7 15 5-3-5-9-7-15-5M68 10c2-5 7-7 11-6-2 4-6 6-11 6',
  watermark:
    'M8 122C40 104 92 92 168 14M52 106c-8-18-4-34 12-42 8 16 4 32-12 42M80 92c20 8 36 4 46-10-18-6-34-4-46 10M108 70c-8-16-4-30 8-38 8 14 6 28-8 38M132 50c16 4 30 0 38-12-16-4-28 0-38 12M32 112c-16 2-22-10-14-16 7-5 14 3 9 9',
}

/**
 * The coordinates fit the boxes given above. The letterhead runs from x 30 to 66 at half the
 * height of 24. The watermark is two circles of radius 34 around x 70 and x 112, both at y 66, so
 * they overlap between 78 and 104 and stay inside 180 by 132.
 */
const GLASS: PaperArtwork = {
  letterhead: 'M30 12h36',
  watermark: 'M36 66a34 34 0 1 0 68 0 34 34 0 1 0-68 0M78 66a34 34 0 1 0 68 0 34 34 0 1 0-68 0',
}

/**
 * The type promises artwork for whatever string is asked, but a key that isn't listed gives
 * undefined at run time. Look things up through `paperArtworkOf` rather than directly. A new entry
 * needs both drawings, each within its own box, and its key must match the skin key exactly.
 */
const ARTWORK: Readonly<Record<string, PaperArtwork>> = {
  normal_cotton: COTTON,
  normal_blue: {
    letterhead: 'M60 12L90 3 80 21l-7-7zM73 14L90 3M4 16q6-6 12 0t12 0 12 0 12 0',
    watermark:
      'M70 62l98-44-36 92-28-30zM104 80l64-62M104 80l-6 30 16-20M10 70q20-10 44-4M16 92q24-10 56-2M34 114q20-8 44-2',
  },
  normal_kraft: {
    letterhead:
      'M6 12l8-7h22v14H14zM15 10.5a1.5 1.5 0 1 0 .1 0M42 14c4-8 12-6 11 0s-9 5-6-1M64 9h26M64 15h16',
    watermark:
      'M30 74l26-28h84v56H56zM58 68a6 6 0 1 0 .1 0M58 74C30 60 8 36 26 22s30 14 10 24M82 66h40M82 82h28M150 34c10-16 20-14 22-10-2 10-12 14-22 10',
  },
  normal_deep_pine: {
    letterhead:
      'M4 14q28 4 52-4M12 14l-3-7M13 15l1 6M22 15l-2-8M23 15l2 6M33 14l-1-8M34 14l4 6M44 13l1-8M46 12l5 5M68 6h20v11H68l-5-5.5z',
    watermark:
      'M6 110Q80 100 150 24M30 106L20 84M34 106l10 16M52 101L42 77M56 100l14 14M74 92l-8-26M78 90l18 10M94 80l-4-28M98 77l20 6M112 65V37M116 61l22 2M130 47l4-24M116 98h48v26h-48l-10-13zM126 107h28M126 115h18',
  },
  romantic_blush: {
    letterhead:
      'M6 18Q40 18 62 11M63 10c-3-6 4-9 6-4 5-3 9 3 4 6 4 4-1 9-5 5-4 3-9-2-5-7M30 17c2-6 8-8 12-6-2 5-7 7-12 6',
    watermark:
      'M60 128Q74 84 104 56M104 56c-18-8-14-32 4-26 6-18 32-12 24 6 18 4 14 28-4 26-4 16-26 12-24-6M116 40a6 6 0 1 0 .1 0M80 92c-20 2-32-8-34-24 18 0 30 8 34 24M86 80c18 6 34 0 40-12-16-6-32-2-40 12',
  },
  romantic_wisteria: {
    letterhead:
      'M4 6Q48 0 92 8M20 4c-4 5-2 9 1 9s4-5-1-9M36 3c-4 6-2 12 1 12s4-6-1-12M54 3c-4 6-2 13 1 13s4-7-1-13M72 5c-4 5-2 9 1 9s4-5-1-9',
    watermark:
      'M8 40Q80-8 172 34M36 26c-10 14-6 28 2 28s10-14-2-28M62 17c-12 18-8 40 2 40s12-22-2-40M92 14c-14 24-8 56 2 56s14-32-2-56M120 16c-12 18-8 40 2 40s12-22-2-40M146 24c-10 14-6 28 2 28s10-14-2-28M8 40c-6 12 8 20 14 12s-6-14-8-4M172 34c6 14-8 22-14 14s6-14 8-4',
  },
  romantic_apricot: {
    letterhead: 'M6 17Q44 16 66 10M66 10c-7-8 4-11 6-3 6-6 12 3 1 6M32 15c4-7 10-8 14-6-3 5-8 7-14 6',
    watermark:
      'M40 126Q70 88 110 62M110 62c-26-22 2-50 14-20 22-28 48 4 2 26M72 96c-2-22 10-34 28-36 2 18-8 32-28 36M20 96Q40 50 84 28M34 110Q54 70 92 48',
  },
  romantic_noir_ribbon: {
    letterhead:
      'M18 12C8 2 4 8 6 13s8 4 12-1c10-10 14-4 12 1s-8 4-12-1M18 12l-5 9M18 12l6 9M36 14q26 4 54-4M62 15c4-6 10-7 14-5-3 5-8 7-14 5',
    watermark:
      'M88 52C56 18 34 32 40 56s32 18 48-4c32-34 54-20 48 4s-32 18-48-4M86 60c-16 24-12 44-30 64M92 60c16 20 10 34 24 50M20 30Q40 8 74 8M106 8q34 0 52 24M122 104c8-16 22-20 34-14-6 14-20 20-34 14',
  },
  rival_steel: {
    letterhead: 'M4 12h32M30 7l6 5-6 5M92 12H60M66 7l-6 5 6 5M48 5l7 7-7 7-7-7z',
    watermark:
      'M8 66h46M42 54l12 12-12 12M172 66h-46M138 54l-12 12 12 12M90 38l28 28-28 28-28-28zM90 54v24M78 66h24M40 24Q90-4 140 24M40 108q50 28 100 0',
  },
  hostile_ember: {
    letterhead: 'M4 16Q48 8 92 12M16 14l-3-6M28 12l4 7M42 11l-2-7M56 10l4 7M70 10l-1-6M80 11l5 6',
    watermark:
      'M8 116Q60 100 160 30M30 110l-8-16M48 103l12 14M68 94l-6-18M88 82l14 12M108 69l-4-20M128 54l16 10M120 34q20-30 54-14M130 24l-6-12M146 16l2-12M160 15l8-10',
  },
  festival_midautumn: {
    letterhead:
      'M34 20c-5 0-6-5-3-9 4-5 12-6 18-3 1-4 3-6 6-7 1 2 0 5-1 7 2-2 5-3 7-2 0 3-3 5-6 6 3 3 2 8-3 8z',
    watermark: 'M172 74a44 44 0 1 1-44-44 34 34 0 1 0 44 44z',
  },
  relationship_cream_glass: GLASS,
  relationship_dezaz_pop: {
    letterhead: 'M32 16Q48 2 64 16',
    watermark:
      'M30 20h70q10 0 10 10v34q0 10-10 10H60L44 90V74H30q-10 0-10-10V30q0-10 10-10zM92 46h58q10 0 10 10v30q0 10-10 10h-10v16l-18-16H92q-10 0-10-10V56q0-10 10-10z',
  },
  relationship_aurora_foil: {
    letterhead: 'M22 12h34M64 12h10',
    watermark: 'M10 110Q60 20 170 30M20 124Q80 50 172 60M128 76q2 16 18 18-16 2-18 18-2-16-18-18 16-2 18-18z',
  },
}

/**
 * A listed skin keeps its own drawing even if it is also an invitation skin; the invitation list
 * matters only for keys without an entry. `Object.hasOwn` keeps inherited names out: 'constructor'
 * would otherwise find a function on the object's prototype, whereas here it falls through to the
 * fallbacks. The result is the shared table object, not a copy, so callers must not change it.
 */
export function paperArtworkOf(skinKey: string): PaperArtwork {
  if (Object.hasOwn(ARTWORK, skinKey)) return ARTWORK[skinKey]!
  return RELATIONSHIP_INVITE_SKIN_KEYS.includes(skinKey) ? GLASS : COTTON
}
