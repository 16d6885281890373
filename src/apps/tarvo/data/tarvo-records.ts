/** What the shop's server delivers. Money is in cents, times are ISO texts. */
export interface TarvoShopCard {
  id: string
  name: string
  avatarUrl: string | null
  badge?: { kind: string; text: string } | null
  /**
   * May be missing, unlike the required count of a TarvoDish.
   */
  monthlySales?: number
  dineIn?: boolean
  /** 0 means no minimum, nothing says nothing. */
  minOrderDisplayCents?: number | null
  /**
   * Zero is a real value here and reads as free delivery; a missing fee gives no text in
   * roughFeeText.
   */
  deliveryFeeCents?: number
  /**
   * In kilometres; distanceText leaves it out when it is null or missing, but 0 still shows as
   * 0km.
   */
  distanceKm?: number | null
  deliveryEtaMinutes?: number | null
  /**
   * Null or missing makes scoreText say that there is no rating yet, while 0 would show as a score
   * of 0.0.
   */
  ratingAvg?: number | null
  reviewCount?: number
}

/**
 * Extends the card, so the functions that word a card, such as minOrderText, accept a full shop as
 * well.
 */
export interface TarvoShop extends TarvoShopCard {
  slogan?: string
  serviceNotice?: string
}

export interface TarvoSkuSpec {
  groupName: string
  label: string
  sortOrder: number
}

export interface TarvoSku {
  id: string
  title: string
  priceCents: number
  /** Without a number there is always enough. */
  stock: number | null
  specs: TarvoSkuSpec[]
}

/**
 * The dish is named by spuId and its variants by the ids in skus. A cart item points to a skuId,
 * so the two kinds of id must not be mixed.
 */
export interface TarvoDish {
  spuId: string
  title: string
  coverUrl: string | null
  tags: string[]
  monthlySales: number
  priceCents: number
  listPriceCents?: number
  skus: TarvoSku[]
}

/**
 * The cursor and the best seller may be missing here, but the state types its entries as text or
 * null. A missing value has to become null before it is stored.
 */
export interface TarvoShopDetail {
  shop: TarvoShop
  dishes: TarvoDish[]
  nextDishCursor?: string
  topSalesSpuId?: string
}

export interface TarvoStreet {
  /**
   * Optional, so check it before using it as a key of streetById.
   */
  id?: string
  name: string
  ratingAvg?: number | null
  reviewCount?: number
  deliveryCopy?: string
}

export interface TarvoStreetCategory {
  id: string
  name: string
}

/**
 * The cards in shops don't name their category, though the state files them by category. Whoever
 * stores this answer must know from elsewhere which category it belongs to.
 */
export interface TarvoStreetDetail {
  street: TarvoStreet
  categories: TarvoStreetCategory[]
  shops: TarvoShopCard[]
  /** Whose menu came along. */
  shopId?: string
  /**
   * Optional separately from shopId, so the type doesn't promise that one comes with the other;
   * test both before filing the menu.
   */
  dishes?: TarvoDish[]
}

export interface TarvoSkuDetail {
  sku: {
    id: string
    spuTitle: string
    title: string
    shopId: string
    priceCents: number
    listPriceCents?: number
    monthlySales?: number
    tags?: string[]
    coverUrl?: string | null
    /**
     * Can be missing as well as null. Test for a number and not for truth, because 0 is a stock
     * too.
     */
    stock?: number | null
    reviewCount?: number
    ratingAvg?: number | null
  }
  /**
   * A smaller shape than TarvoReview, without reviewer or mine, so it can't stand in for one.
   */
  reviews: { id: string; rating: number; body?: string; reply?: string }[]
}

export interface TarvoSearchSku {
  id: string
  shopId: string
  spuTitle: string
  title?: string
  priceCents: number
  coverUrl?: string | null
}

export interface TarvoSearchResult {
  q: string
  shops: TarvoShopCard[]
  skus: TarvoSearchSku[]
}

export interface TarvoReview {
  id: string
  reviewerName?: string
  avatarUrl?: string
  rating: number
  body?: string
  reply?: string
  createdAt?: string
  mine: boolean
}

export interface TarvoCartItem {
  itemId: string
  skuId: string
  title: string
  quantity: number
  priceCents: number
  stock: number | null
  /**
   * Told apart from stock, where null already means that there is enough.
   */
  available: boolean
  coverUrl: string | null
}

export interface TarvoCartShop {
  shopId: string
  shopName: string
  deliveryEtaMinutes: number | null
  items: TarvoCartItem[]
}

export interface TarvoCart {
  shops: TarvoCartShop[]
  /**
   * The state holds this count and the shops in two fields, so both have to be replaced together
   * to stay in step.
   */
  itemCount: number
}

export interface TarvoOrderAction {
  id: string
  label: string
  style?: string
}

/** The server words an order and says what can be done with it. */
export interface TarvoOrderPresentation {
  title?: string
  titleSuffix?: string
  subtitle?: string
  pinTitle?: string
  actions?: TarvoOrderAction[]
  listTag?: string
  listStatus?: string
  listTone?: string
  listActions?: TarvoOrderAction[]
}

export interface TarvoOrderItem {
  id: string
  title: string
  quantity: number
  priceCents: number
  coverUrl?: string | null
}

/** What the phone's lock screen shows of a delivery. */
export interface TarvoOrderProgress {
  /**
   * An ISO text beside spans in seconds, whereas etaMinutes of the order is in minutes.
   */
  paidAt: string
  acceptSeconds: number
  prepSeconds: number
  rideSeconds: number
  preparingTitle: string
  paidSubtitle: string
  acceptedSubtitle: string
  deliveringSubtitle: string
  deliveredTitle: string
  deliveredSubtitle: string
  compactPreparing: string
  compactDelivering: string
  compactDelivered: string
  detailAction: string
}

/**
 * Apart from id and status any field may be missing, so a reader has to cope with a sparse order
 * as well as a full one.
 */
export interface TarvoOrder {
  id: string
  orderNo?: string
  /**
   * Plain text, so a status this code doesn't know still fits. normalizeOrderStatus turns such a
   * value into 'unknown', and isActiveOrderStatus counts it as not active.
   */
  status: string
  statusChangedAt?: string
  createdAt?: string
  paidAt?: string
  etaMinutes?: number | null
  shopId?: string
  shopName?: string
  shopAvatarUrl?: string | null
  riderName?: string
  buyerName?: string
  buyerCharacterId?: string
  receiverCharacterId?: string
  giftRecipientName?: string
  shareLine?: string
  buyerRemark?: string
  takeoutRemark?: string
  takeoutRemarkZh?: string
  takeoutRemarkZhStatus?: string
  merchantUnread?: number
  riderUnread?: number
  items?: TarvoOrderItem[]
  previewItems?: { title: string; coverUrl?: string | null }[]
  itemCount?: number
  amountCents?: number
  deliveryFeeCents?: number
  arrivalCaption?: string
  presentation?: TarvoOrderPresentation
  progress?: TarvoOrderProgress
}

export interface TarvoThreadMessage {
  id: string
  /** "buyer" is the user. */
  sender: string
  body: string
  createdAt: string
  editedAt?: string | null
  read?: boolean
}

export interface TarvoThread {
  peerName?: string
  peerAvatarUrl?: string | null
  noticeTitle?: string
  noticeBody?: string
  closed?: boolean
  closesAt?: string
  closedText?: string
  messages: TarvoThreadMessage[]
}

export interface TarvoWish {
  id: string
  text: string
  bossName?: string
  phase: string
  phaseLabel?: string
  cancellable?: boolean
  shopId?: string
  shopName?: string
  shopAvatarUrl?: string
}

/**
 * Both amounts are optional whatever the kind, so check that the one you need is there before
 * showing it.
 */
export interface TarvoWishQuote {
  kind: 'gold' | 'battery'
  amountCents?: number
  batteryAmount?: number
  reason?: string
}

export interface TarvoWishPromptGroup {
  label: string
  words: string[]
}

/**
 * The state spreads this answer over wishes, wishQuote, wishQuoteBlocked and wishPromptGroups;
 * update the four together.
 */
export interface TarvoWishes {
  items: TarvoWish[]
  quote: TarvoWishQuote | null
  quoteBlocked: 'daily_limit' | null
  promptGroups: TarvoWishPromptGroup[]
}

export interface TarvoStatPerson {
  characterId: string
  name: string
  avatarUrl: string | null
  count: number
  self: boolean
}

export interface TarvoTopWishedShop {
  shopId: string
  name: string
  avatarUrl: string | null
  acceptedCount: number
  earnedCents: number
  bossName: string
}

/** The user's year in the shop. */
export interface TarvoMineStats {
  days: number
  firstOn: string | null
  orderCount: number
  spentCents: number
  busiestDay: string | null
  busiestDayCount: number
  topReceiver: TarvoStatPerson | null
  topGiver: TarvoStatPerson | null
  topShops: { shopId: string; name: string; avatarUrl: string | null; orderCount: number }[]
  wishedShops: { shopId: string; name: string; acceptedCount: number; earnedCents: number }[]
  wishedOrderCount: number
  wishedEarnedCents: number
  shopKinds: number
  dishKinds: number
  topDishes: TarvoDishCount[]
  topNightDishes: TarvoDishCount[]
  /**
   * Nothing promises an entry for each hour, so look one up by its hour and not by its position.
   */
  hours: { hour: number; count: number }[]
  topWishedShop: TarvoTopWishedShop | null
}

export interface TarvoDishCount {
  name: string
  imageUrl: string | null
  count: number
}

export interface TarvoPage<Item> {
  items: Item[]
  /**
   * Null means that no further page follows.
   */
  nextCursor: string | null
}
