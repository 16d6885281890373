/*
 * Keeps the fixed catalogue of packs and shapes it for the client. The three pack lists are
 * constants built through `pack`, while `campaignsOf` works out the campaign dates from the clock
 * at each call, so the same packs come back with new hours once a day or week has passed.
 * `allPacks` joins the lists whatever the campaign hours say, and `packForClient` flattens one
 * pack into display fields.
 */
import type { PackPicture } from '../art/posters'
import type { Backend } from '../context'
import type { AssetType } from './ledger'

/**
 * The unit of `quantity` depends on `itemType`: call duration is counted in seconds, so 1800 is
 * the 30 minutes named in the pack's title.
 */
interface Content {
  itemType: AssetType
  quantity: number
}

/** Something to buy; its price is in hundredths of a yuan. */
export interface Pack {
  bundleId: string
  productId: string
  displayName: string
  price: number
  contents: Content[]
  caption?: string
  badgeText?: string
}

export interface CampaignPack extends Pack {
  purchaseCampaignProductId: string
  picture: PackPicture
  purchaseLimit?: number
}

const coins = (quantity: number): Content => ({ itemType: 'COIN', quantity })

/**
 * `more` is spread last, so its fields win over the ones built here. Its type is just `{}`, so the
 * compiler does not check the names of the keys passed in it.
 */
function pack(key: string, price: number, displayName: string, contents: Content[], more = {}): Pack {
  return { bundleId: key, productId: `app.velmora.${key}`, displayName, price, contents, ...more }
}

export const SHELF: readonly Pack[] = [
  pack('battery.60', 600, '60 个小电池', [coins(60)]),
  pack('battery.300', 3000, '300 个小电池', [coins(300)], { badgeText: '最多人选' }),
  pack('battery.680', 6800, '680 个小电池', [coins(680)]),
  pack('battery.1280', 12_800, '1280 个小电池', [coins(1280)], { badgeText: '推荐' }),
  pack('battery.3280', 32_800, '3280 个小电池', [coins(3280)]),
  pack('battery.voice', 4000, '300 个小电池和音色卡', [coins(300), { itemType: 'VOICE_CARD', quantity: 1 }]),
  pack('chat.200', 1200, '200 个聊天电池', [{ itemType: 'CHAT_COIN', quantity: 200 }]),
  pack('call.1800', 1800, '30 分钟通话', [{ itemType: 'CALL_DURATION', quantity: 1800 }]),
  pack('voice.1', 900, '音色卡', [{ itemType: 'VOICE_CARD', quantity: 1 }], {
    caption: '让角色用你喜欢的声音说话',
  }),
]

const CAMPAIGN_PACKS: readonly CampaignPack[] = [
  {
    ...pack('cosy.first', 100, '见面小礼包', [coins(30), { itemType: 'CHAT_COIN', quantity: 20 }]),
    purchaseCampaignProductId: 'cosy-first',
    picture: 'gift',
    purchaseLimit: 1,
    badgeText: '1 元尝鲜',
    caption: '每人一份',
  },
  {
    ...pack('cosy.evening', 2800, '晚安陪伴包', [
      coins(240),
      { itemType: 'VOICE_CARD', quantity: 1 },
      { itemType: 'CALL_DURATION', quantity: 1200 },
    ]),
    purchaseCampaignProductId: 'cosy-evening',
    picture: 'evening',
    caption: '聊天、通话和新声音',
  },
]

const COMING_PACKS: readonly CampaignPack[] = [
  {
    ...pack('morning.first', 990, '早安能量包', [coins(200)]),
    purchaseCampaignProductId: 'morning-first',
    picture: 'morning',
    purchaseLimit: 1,
    caption: '先充电，再说早安',
  },
]

export interface Campaign {
  id: string
  tabTitle: string
  tabBadge?: string
  startsAt: string
  endsAt: string
  packs: readonly CampaignPack[]
}

const DAY_MS = 24 * 60 * 60 * 1000
const SHANGHAI_MS = 8 * 60 * 60 * 1000

/** One campaign a week, from Monday on, unless a test has set its hours; and one that always begins tomorrow. */
export function campaignsOf(backend: Backend): Campaign[] {
  const hours = backend.state.slice<{ startsAt?: string; endsAt?: string }>('batteryCampaign', () => ({}))
  // Counts whole days since 1970 on a clock eight hours ahead of UTC, so the number changes at
  // midnight in Shanghai whatever the server's own time zone.
  const today = Math.floor((Date.now() + SHANGHAI_MS) / DAY_MS)
  // Day 0 was a Thursday, three days after a Monday, hence the 3. On day 6, a Wednesday, (6 + 3) %
  // 7 is 2, which leads back to day 4. Taking off the eight hours turns local midnight into a UTC
  // timestamp.
  const monday = (today - ((today + 3) % 7)) * DAY_MS - SHANGHAI_MS
  return [
    {
      id: 'cosy-week',
      tabTitle: '暖心周',
      startsAt: hours.startsAt ?? new Date(monday).toISOString(),
      endsAt: hours.endsAt ?? new Date(monday + 7 * DAY_MS).toISOString(),
      packs: CAMPAIGN_PACKS,
    },
    {
      id: 'morning-days',
      tabTitle: '早安周',
      tabBadge: '限时',
      startsAt: new Date((today + 1) * DAY_MS - SHANGHAI_MS).toISOString(),
      endsAt: new Date((today + 4) * DAY_MS - SHANGHAI_MS).toISOString(),
      packs: COMING_PACKS,
    },
  ]
}

export const allPacks = (): readonly Pack[] => [...SHELF, ...CAMPAIGN_PACKS, ...COMING_PACKS]

export const priceText = (price: number): string => `¥${(price / 100).toFixed(2)}`

/** As the client's shelf and campaigns show it. */
export function packForClient({ contents, price, ...about }: Pack) {
  // Only the first content gives the headline type and amount, so `contents` must not be empty and
  // its order matters. `battery.voice` shows 300 batteries, and `items` then lists both contents.
  const { itemType: assetType, quantity: assetAmount } = contents[0]!
  return {
    ...about,
    assetType,
    assetAmount,
    batteries: assetType === 'COIN' ? assetAmount : 0,
    unitName: { COIN: '小电池', CHAT_COIN: '聊天电池', VOICE_CARD: '张', CALL_DURATION: '秒通话' }[assetType],
    priceText: priceText(price),
    items: contents.length > 1 ? contents : undefined,
  }
}
