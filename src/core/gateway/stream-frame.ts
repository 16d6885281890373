/**
 * Packs and reads the binary frames of a stream: a header of 14 bytes, then the payload. The
 * header holds magic (bytes 0 to 3), version (4), kind (5), stream id (6 to 9) and sequence (10 to
 * 13).
 */
const MAGIC = 0x43475331 // "CGS1"
const VERSION = 1
const HEADER_LENGTH = 14

export const STREAM_FRAME_KIND = { pcm: 0, control: 1 } as const

/** The binary frames that carry streams over the gateway, big-endian. */
export interface StreamFrame {
  kind: number
  streamId: number
  sequence: number
  payload: Uint8Array<ArrayBuffer>
}

export function packStreamFrame(frame: StreamFrame): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(HEADER_LENGTH + frame.payload.length)
  const header = new DataView(bytes.buffer)
  header.setUint32(0, MAGIC)
  header.setUint8(4, VERSION)
  header.setUint8(5, frame.kind)
  header.setUint32(6, frame.streamId)
  header.setUint32(10, frame.sequence)
  bytes.set(frame.payload, HEADER_LENGTH)
  return bytes
}

/** Null for bytes that are no stream frame of this version. */
export function readStreamFrame(bytes: ArrayBuffer): StreamFrame | null {
  // Checked first, because reading a `DataView` past its end throws.
  if (bytes.byteLength < HEADER_LENGTH) return null
  const header = new DataView(bytes)
  if (header.getUint32(0) !== MAGIC || header.getUint8(4) !== VERSION) return null
  // The payload is a view into `bytes`, not a copy.
  return {
    kind: header.getUint8(5),
    streamId: header.getUint32(6),
    sequence: header.getUint32(10),
    payload: new Uint8Array(bytes, HEADER_LENGTH),
  }
}
