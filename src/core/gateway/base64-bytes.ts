const CHUNK = 32_768

/** In chunks, because a call takes only so many arguments and audio frames are large. */
export function encodeBase64Bytes(bytes: ArrayBuffer | ArrayBufferView): string {
  const view = ArrayBuffer.isView(bytes)
    ? new Uint8Array(bytes.buffer, bytes.byteOffset, bytes.byteLength)
    : new Uint8Array(bytes)
  let characters = ''
  for (let start = 0; start < view.length; start += CHUNK) {
    characters += String.fromCharCode(...view.subarray(start, start + CHUNK))
  }
  return btoa(characters)
}

export function decodeBase64Bytes(text: string): ArrayBuffer {
  return Uint8Array.from(atob(text), (character) => character.charCodeAt(0)).buffer
}
