/** Typed into the empty field, one after another. */
export const EXAMPLE_WISHES = [
  '我要一个霸道总裁',
  '我要一个会做饭的同桌',
  '我要一个爱笑的邻居',
  '我要一个懂我的老朋友',
  '我要一个爱猫的插画师',
  '我要一个嘴硬心软的人',
  '我要一个陪我看海的人',
  '我要一个深夜还陪我的人',
]
