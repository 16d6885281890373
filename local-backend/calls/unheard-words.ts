/** What people say on the phone, shortest first. */
const PHRASES = [
  ['喂', '嗯嗯', '在吗', '真的吗'],
  ['你在干嘛呢', '今天好累啊', '我刚吃完饭', '你想我了吗'],
  ['今天下班好晚，累死我了', '你那边现在下雨了吗', '我想听你说说今天的事', '周末我们一起去看电影吧'],
]
const LONGEST_OF_MS = [1200, 3000]

/** Nobody here can write down speech: whoever was heard for this long may have said this. */
export function wordsForLength(spokenMs: number, turn: number): string {
  const length = LONGEST_OF_MS.filter((longest) => spokenMs > longest).length
  const phrases = PHRASES[length] as string[]
  return phrases[turn % phrases.length] as string
}
