/** Codewords for errors, blocks, and codewords for data in each, by version; the lowest of the four levels. */
const VERSIONS = [
  [7, 1, 19],
  [10, 1, 34],
  [15, 1, 55],
  [20, 1, 80],
  [26, 1, 108],
  [18, 2, 68],
  [20, 2, 78],
  [24, 2, 97],
  [30, 2, 116],
]
/**
 * Powers of two in the field of 256 elements that QR codes use: a result above 255 is reduced by
 * 0x11d, so after 128 comes 256 ^ 285 = 29. The 255 entries hold each non-zero byte once, which
 * lets an index serve as a logarithm.
 */
const POWERS = [1]
for (let i = 1; i < 255; i += 1) POWERS.push((POWERS[i - 1] << 1) ^ (POWERS[i - 1] > 127 ? 0x11d : 0))

/**
 * Multiplies by adding logarithms: 2 and 128 stand at 1 and 7, so the product is the entry at 8,
 * which is 29. Zero has no logarithm and is answered apart.
 */
const times = (a, b) => (a && b ? POWERS[(POWERS.indexOf(a) + POWERS.indexOf(b)) % 255] : 0)

/** The QR code of a text: rows of cells, true for black. Throws for more than 230 bytes. */
export function qrCode(text) {
  const bytes = new TextEncoder().encode(text)
  // Takes the smallest version that fits. Mode, count and terminator fill two bytes beside the
  // text, so 20 bytes need 22 and pass over version 1 with its 19. Finding nothing gives -1 + 1 =
  // 0, which the next line refuses.
  const version = VERSIONS.findIndex(([, blocks, length]) => bytes.length + 2 <= blocks * length) + 1
  if (!version) throw new Error('text too long for a QR code')
  const { cells, isFixed } = frame(version)
  const size = cells.length
  const words = codewords(bytes, VERSIONS[version - 1])
  let bit = 0
  // The bits run in pairs of columns from the right edge, up one pair and down the next, right
  // cell before left.
  for (let right = size - 1; right > 0; right -= 2) {
    // Column 6 belongs wholly to the timing pattern, so the pairs move one to the left from here
    // on.
    if (right === 6) right = 5
    for (let step = 0; step < size; step += 1) {
      const y = (right + 1) & 2 ? step : size - 1 - step
      for (const x of [right, right - 1]) {
        if (isFixed[y][x]) continue
        // Highest bit first. Where cells outlast the codewords, the undefined word shifts to 0 and
        // counts as a zero bit.
        const isBlack = ((words[bit >> 3] >> (7 - (bit & 7))) & 1) === 1
        // Applies mask 0, which flips the cells where x + y is even. The format bits in frame()
        // announce this mask, so the two must change together.
        cells[y][x] = isBlack !== ((x + y) % 2 === 0)
        bit += 1
      }
    }
  }
  return cells
}

function codewords(bytes, [errorLength, blockCount, length]) {
  const data = new Uint8Array(blockCount * length)
  // Four bits say that bytes follow and eight how many, so that everything stands half a byte off.
  const shifted = [4, bytes.length >> 4, bytes.length & 15]
  for (const byte of bytes) shifted.push(byte >> 4, byte & 15)
  shifted.push(0)
  // Even places are the high halves. The single byte 0x41 gives 4, 0, 1, 4, 1, 0 and so 0x40,
  // 0x14, 0x10.
  shifted.forEach((half, at) => (data[at >> 1] |= at % 2 ? half : half << 4))
  // Unused room is filled with 0xec and 0x11 in turn, as the standard asks.
  for (let at = bytes.length + 2, pad = 0xec; at < data.length; at += 1, pad ^= 0xec ^ 0x11) data[at] = pad

  const blocks = Array.from({ length: blockCount }, (_, i) => data.subarray(i * length, (i + 1) * length))
  const errors = blocks.map((block) => remainder(block, errorLength))
  // Takes the first codeword of each block, then the second of each, and so on. It counts by the
  // first block, so all blocks of a version must be equally long.
  const woven = (parts) => [...parts[0]].flatMap((_, at) => parts.map((part) => part[at]))
  return [...woven(blocks), ...woven(errors)]
}

/** Reed and Solomon's. */
function remainder(block, length) {
  // Grows the generator polynomial by one factor each round, highest power first: [1], then [1,
  // 1], then [1, 3, 2].
  let divisor = [1]
  for (let i = 0; i < length; i += 1) {
    divisor = [...divisor, 0].map((each, at) => each ^ times(divisor[at - 1] ?? 0, POWERS[i]))
  }
  const rest = Array(length).fill(0)
  // Long division with a sliding window as wide as the error codewords. The divisor's leading 1 is
  // left out, since its term is what shift() has just taken away.
  for (const word of block) {
    const factor = word ^ rest.shift()
    rest.push(0)
    rest.forEach((_, at) => (rest[at] ^= times(divisor[at + 1], factor)))
  }
  return rest
}

/** Everything but the data. */
function frame(version) {
  const size = version * 4 + 17
  const cells = Array.from({ length: size }, () => Array(size).fill(false))
  const isFixed = Array.from({ length: size }, () => Array(size).fill(false))
  const set = (x, y, isBlack) => {
    // The squares in the corners reach one cell past the edge; those cells are dropped here.
    if (x < 0 || y < 0 || x >= size || y >= size) return
    cells[y][x] = Boolean(isBlack)
    isFixed[y][x] = true
  }
  const square = (centreX, centreY, reach, isBlack) => {
    for (let y = -reach; y <= reach; y += 1) {
      for (let x = -reach; x <= reach; x += 1) {
        set(centreX + x, centreY + y, isBlack(Math.max(Math.abs(x), Math.abs(y))))
      }
    }
  }

  // Drawn across the full width first, because the corner squares below must overwrite both ends.
  for (let i = 0; i < size; i += 1) {
    set(6, i, i % 2 === 0)
    set(i, 6, i % 2 === 0)
  }
  const last = size - 7
  // From version 7 on there is a third line of alignment squares: size 45 gives 6, 22 and 38.
  const middle = version < 7 ? null : (last + 6) / 2
  const places = version === 1 ? [] : [6, middle, last].filter(Boolean)
  for (const x of places) {
    for (const y of places) {
      // Leaves out the three places where the finder squares go. With no middle line, only the
      // square at the lower right remains.
      const isCorner = (x === 6 && y !== middle) || (y === 6 && x !== middle)
      if (!isCorner) square(x, y, 2, (ring) => ring !== 1)
    }
  }
  for (const [x, y] of [
    [3, 3],
    [size - 4, 3],
    [3, size - 4],
  ]) {
    // Ring 4 is the white border around each finder square; it is set too, so that no data lands
    // there.
    square(x, y, 4, (ring) => ring !== 2 && ring !== 4)
  }

  // 8 says the lowest error level and mask 0. With its ten check bits it is 0x23d6, and after the
  // fixed XOR 0x77c4.
  const format = (protectedBits(8, 10, 0x537) ^ 0x5412) >>> 0
  for (let i = 0; i < 15; i += 1) {
    const isBlack = (format >> i) & 1
    // The first copy bends around the upper left corner and steps over row and column 6, which
    // hold the timing pattern; the second is split between the other two corners.
    if (i < 8) set(8, i < 6 ? i : i + 1, isBlack)
    else set(i === 8 ? 7 : 14 - i, 8, isBlack)
    if (i < 8) set(size - 1 - i, 8, isBlack)
    else set(8, size - 15 + i, isBlack)
  }
  set(8, size - 8, true)
  // Larger codes also state their version, in two blocks that mirror each other across the
  // diagonal.
  if (version >= 7) {
    const about = protectedBits(version, 12, 0x1f25)
    for (let i = 0; i < 18; i += 1) {
      const [near, far] = [Math.floor(i / 3), size - 11 + (i % 3)]
      set(near, far, (about >> i) & 1)
      set(far, near, (about >> i) & 1)
    }
  }
  return { cells, isFixed }
}

/** A number, followed by what protects it from errors. */
function protectedBits(value, length, divisor) {
  let rest = value
  // Division without carries: whenever the top bit is about to leave the remainder, the divisor is
  // subtracted by XOR. The value must have fewer bits than `length`.
  for (let i = 0; i < length; i += 1) rest = (rest << 1) ^ ((rest >> (length - 1)) & 1 ? divisor : 0)
  return (value << length) | rest
}
