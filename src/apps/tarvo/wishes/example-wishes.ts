/** Shown in the empty field, one after the other. */
export const EXAMPLE_WISHES = [
  '想吃一碗汤很浓、面很筋道的牛肉面',
  '半夜想吃辣的，最好还咕嘟冒泡',
  '突然好想念酸酸辣辣的米粉',
  '加完班，想要一块刚烤好的小蛋糕',
  '想喝一口外婆煮的那种白粥',
  '想在灯塔下面有家亮到很晚的小馆子',
]
