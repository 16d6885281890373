/**
 * Keeps the coupon activities as plain data: each one carries its text, the channels it is for,
 * its optional limits and the coupon templates it offers. Nothing here checks a limit or works out
 * a price. The amounts, such as 满 30 减 5, stand only in the Chinese texts and in no numeric field,
 * so a changed amount has to be changed in every text that names it.
 */
export type PayChannel = 'APPLE_IAP' | 'WECHAT' | 'ALIPAY'

export interface CouponTemplate {
  templateId: string
  version: number
  name: string
  description: string
  daysValid: number
  /** Packs of the shelf, of which an Apple coupon gives one. */
  packs?: string[]
}

export interface CouponActivity {
  /**
   * A string because 17 digits are more than a number holds exactly: as numbers, 73000000000000102
   * and 73000000000000103 would become the same value.
   */
  activityId: string
  version: number
  name: string
  subtitle: string
  body: string
  channels: PayChannel[]
  /** January is 0; always open without it. */
  onlyInMonth?: number
  /** For whoever has been here as long. */
  minDaysHere?: number
  templates: CouponTemplate[]
}

/**
 * `readonly` covers the list alone. Entries can't be added or replaced through it, but a write to
 * a field of an activity or template would compile and be seen by every importer.
 */
export const COUPON_ACTIVITIES: readonly CouponActivity[] = [
  {
    activityId: '73000000000000106',
    version: 1,
    name: 'App Store 专属礼',
    subtitle: '三件商品，任选一份',
    body: '领券后选一件商品，拿到优惠码，就能在 App Store 免费兑换。',
    channels: ['APPLE_IAP'],
    templates: [
      {
        templateId: '73000000000000241',
        version: 1,
        name: 'App Store 兑换券',
        description: '三件商品任选一件，免费兑换',
        daysValid: 30,
        packs: ['battery.60', 'chat.200', 'voice.1'],
      },
    ],
  },
  {
    activityId: '73000000000000102',
    version: 3,
    name: '冬至加电礼',
    subtitle: '充值满 30 元可减 5 元',
    body: '一年里最长的夜晚，给想说的话多留一点电。\n两张券各有一份，先选一张带走。',
    channels: ['APPLE_IAP', 'WECHAT', 'ALIPAY'],
    templates: [
      {
        templateId: '73000000000000213',
        version: 2,
        name: '满 30 减 5',
        description: '充值满 30 元可用',
        daysValid: 30,
      },
      {
        templateId: '73000000000000216',
        version: 2,
        name: '满 68 减 12',
        description: '充值满 68 元可用',
        daysValid: 30,
      },
    ],
  },
  {
    activityId: '73000000000000103',
    version: 1,
    name: '相识一百天',
    subtitle: '陪伴满百天的小礼物',
    body: '从注册那天算起，满一百天就能领。',
    channels: ['WECHAT', 'ALIPAY'],
    minDaysHere: 100,
    templates: [
      {
        templateId: '73000000000000223',
        version: 1,
        name: '百天纪念券',
        description: '任意充值减 10 元',
        daysValid: 100,
      },
    ],
  },
  {
    activityId: '73000000000000104',
    version: 1,
    name: '新年第一封信',
    subtitle: '一月一日起，音色卡八折',
    body: '新的一年，让 Ta 用新的声音读给你听。',
    channels: ['WECHAT', 'ALIPAY'],
    onlyInMonth: 0,
    templates: [
      {
        templateId: '73000000000000233',
        version: 1,
        name: '音色卡八折',
        description: '购买音色卡时可用',
        daysValid: 31,
      },
    ],
  },
]
