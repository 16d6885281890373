const PNG = 0x89504e47

/** Read from the head of a JPEG or PNG file; null for anything else. */
export function pictureSize(file: Buffer): { width: number; height: number } | null {
  if (file.length > 24 && file.readUInt32BE(0) === PNG) {
    return { width: file.readUInt32BE(16), height: file.readUInt32BE(20) }
  }
  if (file.length < 4 || file.readUInt16BE(0) !== 0xffd8) return null
  let at = 2
  while (at + 9 < file.length && file[at] === 0xff) {
    const marker = file[at + 1]!
    const isFrame = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)
    if (isFrame) return { width: file.readUInt16BE(at + 7), height: file.readUInt16BE(at + 5) }
    at += 2 + file.readUInt16BE(at + 2)
  }
  return null
}
