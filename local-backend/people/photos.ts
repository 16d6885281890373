import type { SceneStyle } from '../art/scenes'

/** Views that characters have to show, each with what they say about it; some belong to somebody's life. */
export const PHOTOS: { key: string; caption: string; scene: SceneStyle; by?: string }[] = [
  {
    key: 'window',
    caption: '窗边的位置，给你留着',
    by: 'linxia',
    scene: { place: 'window', hour: 'morning', width: 900, height: 900 },
  },
  {
    key: 'hills',
    caption: '爬到这儿就值了',
    by: 'zhouyu',
    scene: { place: 'hills', hour: 'morning', width: 1200, height: 800 },
  },
  {
    key: 'sea',
    caption: '风有点大，但是好看',
    scene: { place: 'sea', hour: 'dusk', width: 800, height: 1600 },
  },
  {
    key: 'street',
    caption: '下班路上，灯刚亮',
    scene: { place: 'street', hour: 'dusk', width: 900, height: 1200 },
  },
  {
    key: 'night',
    caption: '睡不着，拍给你看',
    scene: { place: 'window', hour: 'night', width: 900, height: 1200 },
  },
  {
    key: 'horizon',
    caption: '只拍得下这么宽',
    scene: { place: 'sea', hour: 'noon', width: 1800, height: 600 },
  },
]
