/** Chance that stays the same for the same words: each call picks anew, and none leans on the last. */
export function chanceOf(words: string): <Item>(from: readonly Item[]) => Item {
  let seed = 2_166_136_261
  for (const letter of words) seed = Math.imul(seed ^ letter.codePointAt(0)!, 16_777_619)
  return (from) => {
    seed = Math.imul(seed ^ (seed >>> 15), 2_246_822_519) + 0x9e3779b9
    const mixed = Math.imul(seed ^ (seed >>> 13), 3_266_489_917)
    return from[((mixed ^ (mixed >>> 16)) >>> 0) % from.length]!
  }
}
