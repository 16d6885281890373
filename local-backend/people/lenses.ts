/*
 * Lists the photo styles and the kinds of picture, each with its `batteryAmount`, as fixed data
 * without any logic. The order of the styles matters, because the first one is the default.
 */
import type { LensEffect } from '../art/lenses'

/** The styles that everybody has; the first is the one that cameras start with. */
export const OFFICIAL_LENSES: {
  /**
   * Typed by the art code, so that a style can't be listed here under an id that `LensEffect`
   * doesn't include.
   */
  id: LensEffect
  displayName: string
  description: string
  portraitCaption: string
  batteryAmount: number
}[] = [
  {
    id: 'natural',
    displayName: '自然光',
    description: '窗边的日光，干净柔和，像随手一拍',
    portraitCaption: '最像平时的样子',
    batteryAmount: 4,
  },
  {
    id: 'film',
    displayName: '胶片',
    description: '暖黄的颗粒感，像旧相册里翻出来的一张',
    portraitCaption: '旧时光的味道',
    batteryAmount: 5,
  },
  {
    id: 'mono',
    displayName: '黑白',
    description: '只留光和影，安静而有故事',
    portraitCaption: '一眼就记住的神情',
    batteryAmount: 5,
  },
  {
    id: 'watercolour',
    displayName: '水彩',
    description: '颜色轻轻晕开，像画在明信片上',
    portraitCaption: '画里走出来的人',
    batteryAmount: 6,
  },
  {
    id: 'neon',
    displayName: '霓虹夜',
    description: '城市夜色里的蓝紫光，情绪浓一点',
    portraitCaption: '深夜街头的主角',
    batteryAmount: 6,
  },
]

/**
 * Without a type of their own these ids are plain strings, so a misspelt one compiles.
 */
export const LENS_TRAITS = [
  { id: 'scenery', label: '风景', batteryAmount: 2 },
  { id: 'portrait', label: '人像', batteryAmount: 4 },
  { id: 'hd_portrait', label: '高清人像', batteryAmount: 8 },
]
