/*
 * Holds the fixed material for answering a wish: suggested words grouped under three labels, and
 * three ready-made kitchens with their owner, slogan, colours and dishes. Each kitchen carries a
 * pattern to be tried on the wish text, and the patterns run from particular tastes to one that
 * matches any string. Nothing here does the choosing, so the order of the entries is what lets a
 * reader that takes the first match fall back on the last one.
 */
import type { Dish, Shop } from './tarvo-shops'

/** Who takes up a wish, and what they open when it speaks of something like this. */
interface WishKitchen {
  /**
   * Unanchored, so a single listed character anywhere in the wish is enough. It has no `g` flag,
   * so repeated `test` calls on this shared object keep no position between them.
   */
  about: RegExp
  boss: string
  name: string
  slogan: string
  /**
   * Taken from `Shop` by index, as is `look`, so a change to the shop type shows up here as a type
   * error instead of drifting apart.
   */
  category: Shop['category']
  look: Shop['look']
  /**
   * In each kitchen below the first dish carries the tags and the second has none. All start with
   * `monthlySales` at 0.
   */
  dishes: Dish[]
}

/**
 * Only two of these words meet a particular pattern in `WISH_KITCHENS`: 麻辣 reaches the second
 * kitchen, and 酸甜 fits both the first (甜) and the second (酸). The others, such as 清淡 or 深夜, match
 * the last entry alone.
 */
export const WISH_WORDS = [
  { label: '口味', words: ['清淡', '麻辣', '酸甜', '咸鲜'] },
  { label: '想要的感觉', words: ['热乎乎', '一个人也能吃', '分量大', '像家里做的'] },
  { label: '什么时候吃', words: ['早饭', '加班后', '下雨天', '深夜'] },
]

export const WISH_KITCHENS: WishKitchen[] = [
  {
    about: /甜|蛋糕|奶|糖|冰|茶|咖啡|水果/,
    boss: '奶奶家的阿糯',
    name: '糯糯甜品车',
    slogan: '听说有人想吃点甜的',
    category: 'sweets',
    look: { ground: '#f6d0dc', awning: '#d9788f', wall: '#fffaf0' },
    dishes: [
      {
        title: '热酒酿小圆子',
        priceCents: 1200,
        monthlySales: 0,
        tags: ['推荐', '为你开的'],
        look: {
          vessel: 'bowl',
          ground: '#f6d0dc',
          food: '#fbeccb',
          toppings: ['balls', 'beans', 'osmanthus'],
        },
      },
      {
        title: '芒果厚奶',
        priceCents: 1500,
        monthlySales: 0,
        look: { vessel: 'glass', ground: '#fde3b0', food: '#fdc75a', toppings: ['mango'] },
      },
    ],
  },
  {
    about: /辣|酸|火锅|川|烧烤|串/,
    boss: '不怕辣的小椒',
    name: '小椒红油铺',
    slogan: '你说想吃辣的，我就支起了锅',
    category: 'snacks',
    look: { ground: '#f4b8a4', awning: '#b8321f', wall: '#fff0dc' },
    dishes: [
      {
        title: '酸辣粉',
        priceCents: 1400,
        monthlySales: 0,
        tags: ['推荐', '为你开的'],
        choices: [['口味', ['微辣', 0], ['很辣', 0], ['辣到哭', 0]]],
        look: {
          vessel: 'noodles',
          ground: '#f6bfae',
          food: '#cf5430',
          toppings: ['chili', 'greens', 'beans'],
        },
      },
      {
        title: '红油抄手',
        priceCents: 1600,
        monthlySales: 0,
        look: {
          vessel: 'bowl',
          ground: '#f8cdbd',
          food: '#c9462c',
          toppings: ['balls', 'chili', 'balls', 'scallion'],
        },
      },
    ],
  },
  {
    about: /.*/,
    boss: '点灯的老何',
    name: '留一盏灯小馆',
    slogan: '有人许了愿，所以这里亮着灯',
    category: 'meals',
    look: { ground: '#d5d0ea', awning: '#e0a020', wall: '#fff3dc' },
    dishes: [
      {
        title: '家常热汤面',
        priceCents: 1500,
        monthlySales: 0,
        tags: ['推荐', '为你开的'],
        look: {
          vessel: 'noodles',
          ground: '#f3e2b8',
          food: '#e8bb6c',
          toppings: ['egg', 'greens', 'mushroom'],
        },
      },
      {
        title: '番茄炒蛋盖饭',
        priceCents: 1800,
        monthlySales: 0,
        look: { vessel: 'rice', ground: '#f8cdbd', food: '#e0603c', toppings: ['egg', 'tomato', 'scallion'] },
      },
    ],
  },
]
