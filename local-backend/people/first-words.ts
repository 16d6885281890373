/** With what somebody begins who hasn't been written to for a while. */
export const FIRST_WORDS = [
  '刚刚路过一家店，忽然想起你',
  '今天过得怎么样？不忙的话和我说说',
  '我这边起风了，你那里冷不冷？',
  '没什么事，就是想问问你在做什么',
]

export const FOREIGN_FIRST_WORDS: Record<string, string> = {
  'I just thought of you. How was your day?': '刚刚想到你了。今天过得怎么样？',
  'The whole street smells of bread. You would love it.': '整条街都是面包香，你一定会喜欢。',
}
