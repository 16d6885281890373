/*
 * Keeps one entry for each order whose rider is to call at the promised time, and lets one ring at
 * a time. Arming sets a timer; when it fires, the entry is dropped, held or rung by what the
 * registered provider says of the shell. Calls already due are decided anew when one is dismissed,
 * a provider is registered or the page's visibility changes. Entries, ringing id and provider are
 * shared by the whole module; forgetting the user clears the entries but keeps the provider and
 * the listener.
 */
import { readonly, ref, shallowRef, type ShallowRef } from 'vue'
import { forgetWith } from '@/core/session/forgetting'
import { playHaptic } from '@/platform/haptics'
import type { TarvoOrder } from './tarvo-records'

export const TARVO_RIDER_NAME = 'Tarvo骑手'
export const DEFAULT_ARRIVAL_CAPTION = '外卖到了，下来取一下。'

const MINUTE_MS = 60_000

/** What the shell knows at the moment when a call is due. */
export interface RiderCallContext {
  onThisDetail: boolean
  hidden: boolean
  alreadyShowing: boolean
  maskMatches: boolean
  wechatCallBanner: boolean
  slotBusy: boolean
}
export type RiderCallContextProvider = (
  orderId: string,
  maskCharacterId: string,
  ringing: boolean,
) => RiderCallContext

export interface RiderCallDish {
  title: string
  coverUrl: string | null
}

interface RiderCallEntry {
  orderId: string
  arrivesAtMs: number
  maskCharacterId: string
  timer: ReturnType<typeof setTimeout> | null
  /**
   * A waiting entry still has its timer to run; a held one is due but may not show; at most one is
   * ringing.
   */
  phase: 'waiting' | 'held' | 'ringing'
  dishes: RiderCallDish[]
  caption: string
  buzzed: boolean
}

const entries = new Map<string, RiderCallEntry>()
const ringingId = ref<string | null>(null)
export const ringingRiderOrderId = readonly(ringingId)

/** From the first order on that a rider may call for. */
const isArmed = ref(false)
export const riderMayCall = readonly(isArmed)

const lastPushed = shallowRef<TarvoOrder | null>(null)
/** An order that another place has just been given anew. */
export const pushedTarvoOrder: Readonly<ShallowRef<TarvoOrder | null>> = lastPushed

let provider: RiderCallContextProvider | null = null
let isHidden = false
/**
 * When the page was last known to come to the front. A call due before this moment was missed and
 * doesn't ring.
 */
let lastForegroundMs = Date.now()
let isWatching = false

forgetWith('user', () => {
  for (const entry of entries.values()) remove(entry)
  isArmed.value = false
  lastPushed.value = null
})

export function notePushedTarvoOrder(order: TarvoOrder | undefined): void {
  if (order?.id) lastPushed.value = order
}

export function riderArrivalDeadline(
  paidAt: string | undefined,
  etaMinutes: number | null | undefined,
): number | null {
  const paid = Date.parse(paidAt ?? '')
  // The promise must be whole minutes, at least 1: paid at 12:00 with 30 gives 12:30, while 1.5 or
  // a missing payment time gives null.
  if (Number.isNaN(paid) || !Number.isInteger(etaMinutes) || etaMinutes! < 1) return null
  return paid + etaMinutes! * MINUTE_MS
}

/** The rider calls whoever bought for themselves, once, at the promised time. */
export function armRiderCall(order: TarvoOrder, maskCharacterId: string | null | undefined): void {
  const mask = maskCharacterId?.trim()
  const arrivesAtMs = riderArrivalDeadline(order.paidAt, order.etaMinutes)
  const isUnderWay = ['paid', 'accepted', 'delivering'].includes(order.status)
  if (!mask || !order.id || order.giftRecipientName || !isUnderWay) return
  // An arrival already past isn't armed, so opening an old order doesn't make the rider call.
  if (arrivesAtMs === null || arrivesAtMs <= Date.now()) return

  const { id: orderId } = order
  // Arming again replaces the entry, so the old timer has to go. The new entry may buzz again, but
  // keeps the old one's place in the map.
  stopTimer(entries.get(orderId))
  const entry: RiderCallEntry = {
    orderId,
    arrivesAtMs,
    maskCharacterId: mask,
    timer: null,
    phase: 'waiting',
    dishes: (order.items ?? [])
      .filter(({ title }) => title)
      .map(({ title, coverUrl }) => ({ title, coverUrl: coverUrl ?? null })),
    caption: order.arrivalCaption?.trim() || DEFAULT_ARRIVAL_CAPTION,
    buzzed: false,
  }
  // The replaced entry may have been ringing; the new one waits for its time first.
  if (ringingId.value === orderId) ringingId.value = null
  entries.set(orderId, entry)
  isArmed.value = true
  watchVisibility()
  entry.timer = setTimeout(() => onRiderCallDue(entry), arrivesAtMs - Date.now())
}

export function registerRiderCallContext(given: RiderCallContextProvider): void {
  provider = given
  watchVisibility()
  reevaluateRiderCalls()
}

export function dismissRiderCall(orderId: string): void {
  const entry = entries.get(orderId)
  if (!entry) return
  remove(entry)
  reevaluateRiderCalls()
}

export const riderCallCaption = (orderId: string | null): string =>
  entries.get(orderId ?? '')?.caption ?? DEFAULT_ARRIVAL_CAPTION

export const riderCallDishes = (orderId: string | null): RiderCallDish[] =>
  entries.get(orderId ?? '')?.dishes ?? []

/** Decides anew over every call that is due; the first that may ring does. */
export function reevaluateRiderCalls(): void {
  let winner: RiderCallEntry | null = null
  // A map runs in the order of insertion, so whichever order was armed first wins. Removing
  // entries during the loop is allowed.
  for (const entry of entries.values()) {
    // Not due yet; its own timer will decide.
    if (entry.phase === 'waiting') continue
    const decision = decideRiderCall(contextOf(entry))
    if (decision === 'drop') remove(entry)
    else if (decision === 'show' && !winner) winner = entry
    else hold(entry)
  }
  // Rings only after the loop, when every other due call has been held or removed and the ringing
  // id is free.
  if (winner) ring(winner)
}

export function decideRiderCall(context: RiderCallContext): 'drop' | 'hold' | 'show' {
  // A call that is already ringing survives the page being hidden; one that hasn't shown yet is
  // dropped for good.
  if (context.onThisDetail || (context.hidden && !context.alreadyShowing)) return 'drop'
  return !context.maskMatches || context.wechatCallBanner || context.slotBusy ? 'hold' : 'show'
}

function onRiderCallDue(entry: RiderCallEntry): void {
  // The order may have been removed or armed anew since; only the entry now in the map may act.
  if (entries.get(entry.orderId) !== entry) return
  entry.timer = null
  const { arrivesAtMs } = entry
  // Who was away at the time isn't called afterwards.
  if ((isHidden && arrivesAtMs <= Date.now()) || arrivesAtMs < lastForegroundMs) return remove(entry)
  // Even if the provider would show it, the call is held while another order is ringing.
  const decision = decideRiderCall(contextOf(entry))
  if (decision === 'drop') remove(entry)
  else if (decision === 'hold' || (ringingId.value && ringingId.value !== entry.orderId)) hold(entry)
  else ring(entry)
}

function contextOf({ orderId, maskCharacterId, phase }: RiderCallEntry): RiderCallContext {
  const isRinging = phase === 'ringing'
  // Until a provider is registered only the page's visibility counts, and nothing holds a call
  // back.
  return (
    provider?.(orderId, maskCharacterId, isRinging) ?? {
      onThisDetail: false,
      hidden: document.hidden,
      alreadyShowing: isRinging,
      maskMatches: true,
      wechatCallBanner: false,
      slotBusy: false,
    }
  )
}

function ring(entry: RiderCallEntry): void {
  entry.phase = 'ringing'
  ringingId.value = entry.orderId
  // The mark stays on the entry through being held, so a call that returns to the screen doesn't
  // buzz a second time.
  if (entry.buzzed) return
  entry.buzzed = true
  void playHaptic('notice')
}

function hold(entry: RiderCallEntry): void {
  entry.phase = 'held'
  // Clears the id only if it is this order's own, or holding one call would silence another.
  if (ringingId.value === entry.orderId) ringingId.value = null
}

function remove(entry: RiderCallEntry): void {
  stopTimer(entry)
  entries.delete(entry.orderId)
  if (ringingId.value === entry.orderId) ringingId.value = null
}

function stopTimer(entry: RiderCallEntry | undefined): void {
  if (entry?.timer) clearTimeout(entry.timer)
}

function watchVisibility(): void {
  // Called from arming and from registering; the flag keeps it to one listener.
  if (isWatching) return
  isWatching = true
  lastForegroundMs = Date.now()
  document.addEventListener('visibilitychange', () => {
    isHidden = document.hidden
    if (!isHidden) {
      lastForegroundMs = Date.now()
      // A timer may run late in a hidden page. Due at 12:30 and back at 12:35, the entry is
      // removed here without waiting for it.
      for (const entry of entries.values()) {
        if (entry.phase === 'waiting' && entry.arrivesAtMs < lastForegroundMs) remove(entry)
      }
    }
    reevaluateRiderCalls()
  })
}
