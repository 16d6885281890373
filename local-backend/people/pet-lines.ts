/** What a pet says when it is tapped, or when it feels like it: one batch at a time. */
export const PET_LINES: string[][] = [
  ['喂，我在这儿', '你刚才打了个哈欠吧'],
  ['看你这么久，你都没看我'],
  ['喝水。现在。', '就一口也行'],
  ['今天的你，比昨天多坚持了一点点', '我数着呢'],
  ['这个角落风景不错', '能看见你的下巴'],
  ['别点了，痒'],
  ['要是无聊，就去找我聊天', '我那边也有点无聊'],
]
