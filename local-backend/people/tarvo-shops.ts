/*
 * Holds a small food street as plain data: its shops with their dishes, prices and looks, and the
 * sentences that reviewers, friends and riders say around an order. There are no functions here;
 * code that imports these constants picks from them and fills blanks such as `{dish}` and
 * `{boss}`. Dishes sit inside their shop and refer to shared choice lists, while shops hang on the
 * street through their category. The English gift lines are tied by their exact wording to a table
 * of Chinese translations, which talks.ts spreads into `TRANSLATIONS`. The arrays and objects are
 * exported without `readonly`, so a change made by one importer is seen by the others.
 */
import type { DishLook, ShopLook } from '../art/dishes'

/** What a dish can be ordered with: the name of the choice, then each option and what it adds in cents. */
type Choice = [name: string, ...options: [label: string, extraCents: number][]]

/**
 * A dish has no id of its own, so only its title or its place in the list tells it apart. The
 * titles are unique across `SHOPS` as it stands, but the type doesn't enforce that.
 */
export interface Dish {
  title: string
  /**
   * Whole cents, before any choice is added: 红烧牛肉面 at 2600 comes to 3000 with 大碗, which adds 400.
   * Integers keep such sums free of rounding errors.
   */
  priceCents: number
  /**
   * A higher price to set beside `priceCents`, such as 3000 against 2600. It is left out where
   * there is no reduction, and the type doesn't check that it is the larger of the two.
   */
  listPriceCents?: number
  monthlySales: number
  /**
   * Free text in display order. In `SHOPS` the first dish of each shop, and no other, starts its
   * tags with 推荐; keep that in mind when reordering dishes.
   */
  tags?: string[]
  /**
   * Left out for nearly all dishes, so a reader has to tell undefined from 0: undefined means that
   * no number is given, not that nothing is left.
   */
  stock?: number
  /**
   * What the picture of the dish is made from. `toppings` may name the same thing twice, as 溏心卤蛋
   * does with two eggs, so the list must not be treated as a set.
   */
  look: DishLook
  /**
   * Each entry is a separate question with its own options, so 红烧牛肉面 asks for both 份量 and 口味. Left
   * out when there is nothing to choose.
   */
  choices?: Choice[]
}

/**
 * One shop with all it sells. Amounts are in cents, as in `Dish`, and the optional fields are
 * simply absent where they don't apply.
 */
export interface Shop {
  /**
   * Has to be unique in `SHOPS`; the compiler doesn't notice a duplicate.
   */
  id: string
  name: string
  /**
   * Reviews can name this person through the blank `{boss}`, so it should read well in the middle
   * of a sentence.
   */
  boss: string
  slogan: string
  serviceNotice: string
  /**
   * Must have an entry with the same id in `STREET.categories`. A new value has to be added in
   * both places, because the ids there are inferred as plain strings and aren't checked against
   * this union.
   */
  category: 'meals' | 'sweets' | 'snacks'
  /**
   * `kind` comes from a fixed set while `text` is free, so two shops can share 'hot' and still say
   * different things.
   */
  badge?: { kind: 'gold' | 'fresh' | 'hot'; text: string }
  /**
   * Only ever true or left out in the data, so test it for truthiness rather than comparing it
   * with false.
   */
  dineIn?: boolean
  /**
   * Written as 0 where there is no minimum, never left out, so it can be compared without a check
   * for undefined. With 1500, a 溏心卤蛋 at 300 falls short and a 葱油拌面 at 1600 is enough.
   */
  minOrderCents: number
  deliveryFeeCents: number
  distanceKm: number
  /**
   * Stays below ten for all shops, the longest being 8, because `STREET.deliveryCopy` promises
   * arrival within ten minutes. A slower shop would make that sentence untrue.
   */
  etaMinutes: number
  /**
   * Entered by hand, not worked out from `REVIEWS`, whose eight ratings average 34 / 8 = 4.25.
   * Editing the reviews therefore leaves it as it is.
   */
  ratingAvg: number
  /**
   * `dish` is taken out of the type, so code that needs a complete `ShopLook` has to add one
   * itself.
   */
  look: Omit<ShopLook, 'dish'>
  dishes: Dish[]
}

/**
 * Shared by reference between dishes, like the constants below it: changing an amount here changes
 * it for each dish that lists it. The first option adds 0, so `priceCents` is the price of a 小碗.
 */
const SIZE: Choice = ['份量', ['小碗', 0], ['大碗', 400]]
const HEAT: Choice = ['口味', ['不辣', 0], ['微辣', 0], ['很辣', 0]]
const SUGAR: Choice = ['甜度', ['少糖', 0], ['正常', 0]]
/**
 * 芒果冰茶 doesn't use this but spells out its own 温度 without 热, since an iced tea shouldn't be
 * offered hot.
 */
const WARMTH: Choice = ['温度', ['热', 0], ['去冰', 0], ['多冰', 0]]

/**
 * A worked order from the first shop: 红烧牛肉面 in a 大碗 is 2600 + 400 = 3000, above the minimum of
 * 1500, and the delivery fee of 200 makes it 3200.
 */
export const SHOPS: Shop[] = [
  {
    id: 'huaishu-noodles',
    name: '老槐树面馆',
    boss: '槐叔',
    slogan: '汤头每天四点起锅',
    serviceNotice: '汤和面分开装，到家再拌最好吃',
    category: 'meals',
    badge: { kind: 'gold', text: '十年老店' },
    dineIn: true,
    minOrderCents: 1500,
    deliveryFeeCents: 200,
    distanceKm: 0.4,
    etaMinutes: 4,
    ratingAvg: 4.9,
    look: { ground: '#f7d9a8', awning: '#b5533c', wall: '#fff3dc' },
    dishes: [
      {
        title: '红烧牛肉面',
        priceCents: 2600,
        listPriceCents: 3000,
        monthlySales: 862,
        tags: ['推荐', '牛腱现切'],
        choices: [SIZE, HEAT],
        look: {
          vessel: 'noodles',
          ground: '#f7d9a8',
          food: '#d0883c',
          toppings: ['beef', 'greens', 'scallion', 'egg'],
        },
      },
      {
        title: '葱油拌面',
        priceCents: 1600,
        monthlySales: 530,
        tags: ['慢熬葱油'],
        choices: [SIZE],
        look: {
          vessel: 'noodles',
          ground: '#f3e2b8',
          food: '#b98242',
          toppings: ['scallion', 'shrimp', 'scallion'],
        },
      },
      {
        title: '番茄鸡蛋面',
        priceCents: 1800,
        monthlySales: 411,
        look: {
          vessel: 'noodles',
          ground: '#f8cdbd',
          food: '#e57a52',
          toppings: ['tomato', 'egg', 'greens'],
        },
      },
      {
        title: '溏心卤蛋',
        priceCents: 300,
        monthlySales: 977,
        tags: ['加一个'],
        look: { vessel: 'bowl', ground: '#f9e3b4', food: '#c98a4e', toppings: ['egg', 'egg'] },
      },
      {
        title: '酸梅汤',
        priceCents: 600,
        monthlySales: 322,
        look: { vessel: 'glass', ground: '#e8c8c4', food: '#8e3b46' },
      },
    ],
  },
  {
    id: 'osmanthus-sweets',
    name: '桂花糖水铺',
    boss: '阿桂',
    slogan: '天冷喝热的，天热喝冰的',
    serviceNotice: '圆子是早上现搓的，卖完就收摊',
    category: 'sweets',
    badge: { kind: 'hot', text: '本月热卖' },
    minOrderCents: 0,
    deliveryFeeCents: 0,
    distanceKm: 0.2,
    etaMinutes: 3,
    ratingAvg: 4.8,
    look: { ground: '#f6c9c0', awning: '#e0a020', wall: '#fff8ec' },
    dishes: [
      {
        title: '桂花酒酿圆子',
        priceCents: 1400,
        monthlySales: 744,
        tags: ['推荐', '现搓'],
        choices: [SUGAR],
        look: {
          vessel: 'bowl',
          ground: '#f6c9c0',
          food: '#f6e3bd',
          toppings: ['balls', 'osmanthus', 'balls', 'osmanthus'],
        },
      },
      {
        title: '杨枝甘露',
        priceCents: 1800,
        listPriceCents: 2000,
        monthlySales: 655,
        choices: [SUGAR],
        look: { vessel: 'bowl', ground: '#fbe0a6', food: '#fdd06b', toppings: ['mango', 'balls', 'mango'] },
      },
      {
        title: '红豆双皮奶',
        priceCents: 1300,
        monthlySales: 380,
        look: {
          vessel: 'bowl',
          ground: '#efd3d0',
          food: '#fffaf0',
          toppings: ['beans', 'beans', 'osmanthus'],
        },
      },
      {
        title: '芒果冰茶',
        priceCents: 1200,
        monthlySales: 298,
        choices: [SUGAR, ['温度', ['去冰', 0], ['多冰', 0]]],
        look: { vessel: 'glass', ground: '#fbd9a0', food: '#f6a623', toppings: ['mango'] },
      },
    ],
  },
  {
    id: 'azhen-steamers',
    name: '阿珍蒸笼',
    boss: '珍姐',
    slogan: '揭盖那一下，先别急着咬',
    serviceNotice: '蒸笼保温送出，醋和姜丝都备好了',
    category: 'snacks',
    minOrderCents: 1000,
    deliveryFeeCents: 100,
    distanceKm: 0.6,
    etaMinutes: 5,
    ratingAvg: 4.7,
    look: { ground: '#dcebd0', awning: '#5d8a54', wall: '#fff6e4' },
    dishes: [
      {
        title: '鲜肉小笼',
        priceCents: 1500,
        monthlySales: 890,
        tags: ['推荐', '一笼四只'],
        look: { vessel: 'steamer', ground: '#f9e3b4', food: '#fffaf0' },
      },
      {
        title: '南瓜豆沙包',
        priceCents: 1000,
        monthlySales: 341,
        look: { vessel: 'steamer', ground: '#f8d7b0', food: '#f9bd55' },
      },
      {
        title: '菠菜香菇包',
        priceCents: 1100,
        monthlySales: 256,
        tags: ['素'],
        look: { vessel: 'steamer', ground: '#dcebd0', food: '#b9d49a' },
      },
      {
        title: '现磨豆浆',
        priceCents: 500,
        monthlySales: 601,
        choices: [SUGAR],
        look: { vessel: 'cup', ground: '#e6dcc9', food: '#fbf1d9' },
      },
    ],
  },
  {
    id: 'orange-curry',
    name: '橘子咖喱',
    boss: '小橘',
    slogan: '咖喱隔夜才算熟',
    serviceNotice: '米饭可以免费加一勺',
    category: 'meals',
    badge: { kind: 'fresh', text: '新店' },
    minOrderCents: 2000,
    deliveryFeeCents: 300,
    distanceKm: 1.1,
    etaMinutes: 6,
    ratingAvg: 4.6,
    look: { ground: '#cfdfec', awning: '#ef8a3c', wall: '#fff3dc' },
    dishes: [
      {
        title: '炸猪排咖喱饭',
        priceCents: 3200,
        monthlySales: 402,
        tags: ['推荐', '现炸'],
        choices: [HEAT],
        look: { vessel: 'rice', ground: '#cfdfec', food: '#c9812f', toppings: ['cutlet', 'greens'] },
      },
      {
        title: '温泉蛋蔬菜咖喱',
        priceCents: 2600,
        monthlySales: 233,
        tags: ['素'],
        choices: [HEAT],
        look: {
          vessel: 'rice',
          ground: '#dcebd0',
          food: '#d79a3d',
          toppings: ['corn', 'egg', 'mushroom', 'tomato'],
        },
      },
      {
        title: '芒果酸奶',
        priceCents: 1200,
        monthlySales: 187,
        look: { vessel: 'glass', ground: '#fde3b0', food: '#fdc75a', toppings: ['mango'] },
      },
    ],
  },
  {
    id: 'slow-clay-pot',
    name: '慢火砂锅',
    boss: '老周',
    slogan: '急不来的一锅',
    serviceNotice: '砂锅连锅送，下次点单时还就行',
    category: 'meals',
    dineIn: true,
    minOrderCents: 2500,
    deliveryFeeCents: 300,
    distanceKm: 0.9,
    etaMinutes: 8,
    ratingAvg: 4.8,
    look: { ground: '#e6d3c2', awning: '#7a4e36', wall: '#f9ead2' },
    dishes: [
      {
        title: '番茄牛腩煲',
        priceCents: 3800,
        listPriceCents: 4200,
        monthlySales: 365,
        tags: ['推荐', '炖三小时'],
        look: {
          vessel: 'bowl',
          ground: '#f4c6b4',
          food: '#cc5a3a',
          toppings: ['beef', 'tomato', 'greens', 'beef'],
        },
      },
      {
        title: '菌菇鸡汤',
        priceCents: 3000,
        monthlySales: 288,
        look: {
          vessel: 'bowl',
          ground: '#efe0c0',
          food: '#ecc878',
          toppings: ['mushroom', 'corn', 'mushroom', 'greens'],
        },
      },
      {
        title: '腊味煲仔饭',
        priceCents: 2800,
        monthlySales: 319,
        tags: ['有锅巴'],
        look: { vessel: 'rice', ground: '#e9c9b4', food: '#8d5a3a', toppings: ['sausage', 'greens', 'egg'] },
      },
      {
        title: '清炒时蔬',
        priceCents: 1400,
        monthlySales: 201,
        look: {
          vessel: 'plate',
          ground: '#dcebd0',
          food: '#7cab5f',
          toppings: ['greens', 'mushroom', 'greens'],
        },
      },
    ],
  },
  {
    id: 'sea-salt-bakery',
    name: '海盐面包房',
    boss: 'Nina',
    slogan: '四点半第二炉出炉',
    serviceNotice: '面包现烤，偶尔要多等一分钟',
    category: 'sweets',
    minOrderCents: 0,
    deliveryFeeCents: 100,
    distanceKm: 0.3,
    etaMinutes: 3,
    ratingAvg: 4.9,
    look: { ground: '#f4dcc0', awning: '#6e95b0', wall: '#fffaf0' },
    dishes: [
      {
        title: '海盐黄油卷',
        priceCents: 800,
        monthlySales: 1034,
        tags: ['推荐', '刚出炉'],
        stock: 12,
        look: { vessel: 'bread', ground: '#f4dcc0', food: '#dd9a4b' },
      },
      {
        title: '桂花吐司',
        priceCents: 1600,
        monthlySales: 274,
        look: { vessel: 'bread', ground: '#f9e7b8', food: '#e6ab5a', toppings: ['osmanthus'] },
      },
      {
        title: '手冲拿铁',
        priceCents: 1800,
        monthlySales: 452,
        choices: [WARMTH],
        look: { vessel: 'cup', ground: '#d9c3ab', food: '#9a6a48' },
      },
    ],
  },
  {
    id: 'midnight-skewers',
    name: '夜灯串串',
    boss: '阿灯',
    slogan: '你不睡，我不收摊',
    serviceNotice: '夜里也送，骑手会轻轻敲门',
    category: 'snacks',
    badge: { kind: 'hot', text: '夜宵首选' },
    dineIn: true,
    minOrderCents: 2000,
    deliveryFeeCents: 200,
    distanceKm: 0.7,
    etaMinutes: 5,
    ratingAvg: 4.5,
    look: { ground: '#c9bedb', awning: '#54446e', wall: '#f7e3c4' },
    dishes: [
      {
        title: '炭烤牛肉串',
        priceCents: 2200,
        monthlySales: 713,
        tags: ['推荐', '九串'],
        choices: [HEAT],
        look: { vessel: 'skewers', ground: '#e9b9a2', food: '#a64f35' },
      },
      {
        title: '烤年糕',
        priceCents: 1200,
        monthlySales: 396,
        look: { vessel: 'skewers', ground: '#e6ddf5', food: '#f1cf9a' },
      },
      {
        title: '麻辣小龙虾',
        priceCents: 4800,
        monthlySales: 528,
        choices: [HEAT],
        look: {
          vessel: 'plate',
          ground: '#f6bfae',
          food: '#cf4a2e',
          toppings: ['shrimp', 'chili', 'shrimp', 'shrimp', 'greens'],
        },
      },
      {
        title: '橘子汽水',
        priceCents: 500,
        monthlySales: 640,
        look: { vessel: 'glass', ground: '#cfe3ec', food: '#fb8f3a' },
      },
    ],
  },
  {
    id: 'foothill-rice-balls',
    name: '山脚饭团',
    boss: '石头',
    slogan: '带上山也不会散',
    serviceNotice: '海苔单独包，吃之前再卷',
    category: 'snacks',
    minOrderCents: 0,
    deliveryFeeCents: 200,
    distanceKm: 1.6,
    etaMinutes: 7,
    ratingAvg: 4.7,
    look: { ground: '#cbe0e3', awning: '#3f7a78', wall: '#fffaf0' },
    dishes: [
      {
        title: '烤三文鱼饭团',
        priceCents: 1000,
        monthlySales: 467,
        tags: ['推荐'],
        look: { vessel: 'onigiri', ground: '#cbe0e3', food: '#f58f6c' },
      },
      {
        title: '梅子饭团',
        priceCents: 700,
        monthlySales: 255,
        look: { vessel: 'onigiri', ground: '#f3d0d4', food: '#c8455a' },
      },
      {
        title: '味噌豆腐汤',
        priceCents: 900,
        monthlySales: 190,
        look: { vessel: 'bowl', ground: '#e9dcc3', food: '#c99a5f', toppings: ['tofu', 'scallion', 'tofu'] },
      },
    ],
  },
]

/**
 * The street that the shops belong to. Its categories pair the ids used in `Shop.category` with
 * the names to show; an id without a partner here would leave its shops without a heading.
 */
export const STREET = {
  id: 'downstairs',
  name: '楼下小街',
  deliveryCopy: '骑手就在街口，十分钟内都能到',
  categories: [
    { id: 'meals', name: '吃饱' },
    { id: 'sweets', name: '甜一口' },
    { id: 'snacks', name: '小吃' },
  ],
}

/**
 * Names only, tied to no shop, so any rider can go with any order.
 */
export const RIDERS = ['小马', '阿风', '大鹏', '闪闪']

/** A shop's first reviews: stars, words, and now and then the owner's answer. */
export const REVIEWS: [name: string, rating: number, body: string, reply?: string][] = [
  ['窗边的猫', 5, '打开盖子的时候还在冒热气，骑手说一路小跑过来的。', '我让他骑慢点，他不听。'],
  ['阿木', 5, '第三次点{dish}了，每次味道都一样稳。'],
  ['周末不起床', 4, '{dish}分量足，就是想再多一点汤。', '下次备注“多汤”，给你加。'],
  ['小雨转晴', 5, '加班到很晚，一口下去觉得今天也不算太坏。'],
  ['面团', 3, '味道不错，等得稍微久了点。', '那天订单堆成山了，对不住。'],
  ['北边来的风', 5, '送给朋友的，对方说很好吃，我也跟着高兴。'],
  ['慢半拍', 2, '洒了一点汤出来……', '已经换了新的盖子，下回请你喝一杯。'],
  ['七号桌', 5, '{boss}人很好，备注都认真看。'],
]

/** What the shop's owner and the rider answer, by what the message is about. */
/** What a friend says when food comes that they didn't order. */
export const GIFT_THANKS: Record<'zh' | 'en', string[][]> = {
  zh: [
    ['门口有人喊我名字，说有份{dish}', '……是你点的吧', '谢谢，还是热的'],
    ['{dish}收到了！', '你怎么知道我正饿着', '下次换我请你'],
    ['刚打开盖子，满屋子都是香味', '谢谢你惦记我'],
  ],
  en: [
    ['Someone just knocked with food for me!', 'Was that you?', 'Thank you, it is still warm.'],
    ['Lunch from you? Best surprise today.', 'Thank you!'],
  ],
}

/**
 * What a friend says on hearing that food is on its way, before it is there; `GIFT_THANKS` is for
 * its arrival. Each inner array is one whole reply in its parts, so pick an inner array and keep
 * its order rather than mixing single sentences.
 */
export const GIFT_TOLD: Record<'zh' | 'en', string[][]> = {
  zh: [
    ['诶，给我点的？', '那我去门口等着'],
    ['你别总想着我，自己也要吃饭', '不过……有点期待'],
  ],
  en: [['For me? Really?', 'I will wait at the door.']],
}

/**
 * Keyed by the exact English sentence, one key for each part of the `en` replies above. Changing
 * even a comma there without changing it here loses the translation. Those replies contain no
 * blanks, so the text as sent equals its key. In `TRANSLATIONS` this table is spread first, so a
 * later table with the same key would win.
 */
export const GIFT_TRANSLATIONS: Record<string, string> = {
  'Someone just knocked with food for me!': '刚刚有人敲门，给我送吃的来了！',
  'Was that you?': '是你点的吗？',
  'Thank you, it is still warm.': '谢谢你，还是热的。',
  'Lunch from you? Best surprise today.': '你给我点的午饭？今天最好的惊喜。',
  'Thank you!': '谢谢你！',
  'For me? Really?': '给我的？真的吗？',
  'I will wait at the door.': '我去门口等着。',
}

/**
 * Spoken by the rider on arrival. They hold no blanks and can be used as they stand, without
 * knowing the shop or the dish.
 */
export const ARRIVAL_CAPTIONS = ['外卖到啦，趁热下来取。', '到楼下了，汤一滴没洒。', '我到了，饭还热着呢。']
