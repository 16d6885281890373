/*
 * Finds a character's JSON in the text chunks of a PNG. The signature is checked, then the chunks
 * are walked in order until a payload under a known keyword parses to an object. Failure of any
 * kind gives null, not an error.
 */
import { isDictionary } from '@/platform/read-values'

type Json = Record<string, unknown>

const SIGNATURE = [137, 80, 78, 71, 13, 10, 26, 10]
const KEYWORDS = ['chara', 'ccv3']
const CHUNK_HEAD = 8
const CHECKSUM = 4

/** The character that a picture carries in its text chunks, if any. */
export function readPngCharacterCard(bytes: Uint8Array): Json | null {
  try {
    return SIGNATURE.every((byte, at) => bytes[at] === byte) ? findCard(bytes) : null
  } catch {
    return null
  }
}

function findCard(bytes: Uint8Array): Json | null {
  // The offset matters because the bytes may be a window onto a larger buffer.
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const utf8 = new TextDecoder()
  let offset = SIGNATURE.length
  while (offset + CHUNK_HEAD <= bytes.length) {
    const type = utf8.decode(bytes.subarray(offset + 4, offset + CHUNK_HEAD))
    const start = offset + CHUNK_HEAD
    // A chunk is length, type, data and checksum. With a length of 10 at offset 8, the data spans
    // 16 to 26 and the next chunk starts at 30.
    const end = start + view.getUint32(offset)
    if (end > bytes.length || type === 'IEND') return null
    const data = bytes.subarray(start, end)
    const gap = type === 'tEXt' ? data.indexOf(0) : -1
    if (gap > 0 && KEYWORDS.includes(utf8.decode(data.subarray(0, gap)))) {
      const card = readPayload(utf8.decode(data.subarray(gap + 1)))
      // A payload that can't be read doesn't end the search, as a later chunk may hold a good one.
      if (card) return card
    }
    offset = end + CHECKSUM
  }
  return null
}

/** Plain JSON, or JSON in base64. */
const readPayload = (text: string): Json | null => parseObject(text) ?? parseObject(fromBase64(text))

export function parseObject(text: string): Json | null {
  try {
    const value: unknown = JSON.parse(text.trim())
    return isDictionary(value) ? value : null
  } catch {
    return null
  }
}

function fromBase64(text: string): string {
  try {
    const binary = atob(text.replace(/\s+/g, ''))
    // atob gives one character per byte, so the bytes must be decoded again as UTF-8 or Chinese
    // text would be garbled.
    return new TextDecoder().decode(Uint8Array.from(binary, (character) => character.charCodeAt(0)))
  } catch {
    return ''
  }
}
