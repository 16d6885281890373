/*
 * Cuts a TrueType font down to chosen characters and packs it as WOFF2. The tables are read as
 * views into the input, the character map turns characters into glyph numbers, and only `glyf` and
 * `loca` are rebuilt before packing. Glyphs keep their numbers, so the other tables remain valid
 * unchanged.
 */
import { brotliCompressSync } from 'node:zlib'

/** The tables of a plain outline font, by their numbers in the WOFF2 format. Ligatures are left out. */
const TABLES = {
  'OS/2': 6,
  cmap: 0,
  glyf: 10,
  loca: 11,
  head: 1,
  hhea: 2,
  hmtx: 3,
  maxp: 4,
  name: 5,
  post: 7,
}
/**
 * In the top two bits of a table's flags, 3 says that `glyf` or `loca` is stored as it is; for the
 * other tables 0 says so.
 */
const UNTRANSFORMED = 3 << 6

type Tables = Record<keyof typeof TABLES, Buffer>

/** Keeps the glyphs of the given characters, each in its place, and packs the font as WOFF2. */
export function subsetIconFont(ttf: Buffer, characters: Iterable<number>): Buffer {
  const tables = readTables(ttf)
  // Glyph 0 is the sign for a missing character, and also what `glyphsOf` gives for a character
  // the font lacks.
  const kept = new Set([0, ...glyphsOf(tables.cmap, characters)])
  const offsets = Array.from({ length: tables.loca.length / 4 }, (_, glyph) =>
    tables.loca.readUInt32BE(glyph * 4),
  )
  const loca = Buffer.alloc(tables.loca.length)
  const outlines: Buffer[] = []
  let length = 0
  offsets.forEach((offset, glyph) => {
    // A dropped glyph gets the same offset as the next one, which means an empty outline. Lengths
    // 10, 20, 30 without the middle one give offsets 0, 10, 10, 40.
    loca.writeUInt32BE(length, glyph * 4)
    if (!kept.has(glyph)) return
    const outline = tables.glyf.subarray(offset, offsets[glyph + 1])
    outlines.push(outline)
    length += outline.length
  })
  return packWoff2({ ...tables, loca, glyf: Buffer.concat(outlines) })
}

function readTables(ttf: Buffer): Tables {
  const tables: Record<string, Buffer> = {}
  for (let at = 12, left = ttf.readUInt16BE(4); left > 0; at += 16, left--) {
    const offset = ttf.readUInt32BE(at + 8)
    tables[ttf.toString('latin1', at, at + 4)] = ttf.subarray(offset, offset + ttf.readUInt32BE(at + 12))
  }
  // Value 1 means four-byte offsets in `loca`, the form in which `subsetIconFont` reads and writes
  // them.
  if (tables.head?.readInt16BE(50) !== 1) throw new Error('The icon font has an unknown form')
  return tables as Tables
}

/** Reads the character map's first part, which lists ranges of characters. */
function glyphsOf(cmap: Buffer, characters: Iterable<number>): number[] {
  const map = cmap.subarray(cmap.readUInt32BE(8))
  if (map.readUInt16BE(0) !== 4) throw new Error('The icon font has an unknown character map')
  const size = map.readUInt16BE(6)
  return [...characters].map((character) => {
    let at = 14
    while (map.readUInt16BE(at) < character) at += 2
    const start = map.readUInt16BE(at + size + 2)
    const delta = map.readUInt16BE(at + 2 * size + 2)
    const rangeAt = at + 3 * size + 2
    const range = map.readUInt16BE(rangeAt)
    if (character < start) return 0
    const glyph = range ? map.readUInt16BE(rangeAt + range + 2 * (character - start)) : character
    // The sum wraps at 16 bits: character 0xE001 with delta 0x2005 gives glyph 6.
    return (glyph + delta) & 0xffff
  })
}

function packWoff2(tables: Tables): Buffer {
  // The directory holds no offsets, so the data must follow in this same order.
  const names = Object.keys(TABLES) as (keyof typeof TABLES)[]
  const directory = names.flatMap((name) => {
    const flags = TABLES[name] | (name === 'glyf' || name === 'loca' ? UNTRANSFORMED : 0)
    return [flags, ...base128(tables[name].length)]
  })
  const data = brotliCompressSync(Buffer.concat(names.map((name) => tables[name])))
  const header = Buffer.alloc(48)
  header.write('wOF2', 'latin1')
  header.writeUInt32BE(0x00010000, 4)
  const length = header.length + directory.length + data.length
  const padding = -length & 3
  header.writeUInt32BE(length + padding, 8)
  header.writeUInt16BE(names.length, 12)
  const unpacked = names.reduce((sum, name) => sum + ((tables[name].length + 3) & ~3), 12 + 16 * names.length)
  header.writeUInt32BE(unpacked, 16)
  header.writeUInt32BE(data.length, 20)
  return Buffer.concat([header, Buffer.from(directory), data, Buffer.alloc(padding)])
}

function base128(value: number): number[] {
  const bytes = [value & 127]
  // Seven bits a byte, highest first, with the top bit set on all but the last: 300 becomes 130,
  // 44.
  for (let rest = value >> 7; rest > 0; rest >>= 7) bytes.unshift((rest & 127) | 128)
  return bytes
}
