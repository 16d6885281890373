/** 32-bit FNV-1a over the text's UTF-16 code units, begun at any seed. */
export function fnv1a32(text: string, seed: number): number {
  let hash = seed >>> 0
  for (let index = 0; index < text.length; index += 1) {
    hash = Math.imul(hash ^ text.charCodeAt(index), 16_777_619) >>> 0
  }
  return hash
}
