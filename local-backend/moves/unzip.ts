import { inflateRawSync } from 'node:zlib'

const END = 0x06054b50
const ENTRY = 0x02014b50
const END_SIZE = 22
const COMMENT_MAX = 0xffff
const DEFLATED = 8

/** One file of a zip archive, found by the end of its name; null when it isn't there or is too large. */
export function unzipFile(archive: Buffer, nameEnd: string, maxBytes: number): Buffer | null {
  const end = archive.lastIndexOf(Buffer.from([0x50, 0x4b, 5, 6]))
  const isZip =
    end >= Math.max(0, archive.length - END_SIZE - COMMENT_MAX) && archive.readUInt32LE(end) === END
  if (!isZip) return null
  try {
    let at = archive.readUInt32LE(end + 16)
    for (let left = archive.readUInt16LE(end + 10); left > 0; left -= 1) {
      if (archive.readUInt32LE(at) !== ENTRY) return null
      const nameLength = archive.readUInt16LE(at + 28)
      const name = archive.toString('utf8', at + 46, at + 46 + nameLength)
      if (name.endsWith(nameEnd)) return contentOf(archive, at, maxBytes)
      at += 46 + nameLength + archive.readUInt16LE(at + 30) + archive.readUInt16LE(at + 32)
    }
  } catch {
    return null // cut off, or not what it says it is
  }
  return null
}

function contentOf(archive: Buffer, entry: number, maxBytes: number): Buffer {
  const size = archive.readUInt32LE(entry + 20)
  const head = archive.readUInt32LE(entry + 42)
  const start = head + 30 + archive.readUInt16LE(head + 26) + archive.readUInt16LE(head + 28)
  const content = archive.subarray(start, start + size)
  if (archive.readUInt16LE(entry + 10) === DEFLATED) {
    return inflateRawSync(content, { maxOutputLength: maxBytes })
  }
  return content
}
