/*
 * Leads from an order on the phone's lock screen to its page in the app, and ends the items of
 * orders that are over. Launch addresses, links and plugin events all pass through
 * openOrderFromOutside, which puts the order's id in a shared ref. A watcher on that ref and the
 * session's phase opens the page once the phase is 'ready'. initTarvoProgressOpen sets this up and
 * picks the listeners for the platform; outside the native shell it does nothing.
 */
import { ref, watch, type Ref } from 'vue'
import { useTarvo } from '@/core/root/use-tarvo'
import { mirrors } from '@/core/root/mirrors'
import { addPluginListener, detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import { SessionStorageAdapter } from '@/platform/storage'
import { currentRoute } from '@/shell/navigation/route-stack'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { TARVO_APP_ID } from '../data/tarvo-keys'
import type { TarvoOrder } from '../data/tarvo-records'
import {
  ANDROID_PROGRESS_PLUGIN,
  endProgressItem,
  IOS_PROGRESS_PLUGIN,
  isOrderOver,
} from './delivery-progress'

interface AppPlugin {
  getLaunchUrl(): Promise<{ url?: string } | undefined>
}

interface PushToken {
  orderId?: string
  token?: string
  contentState?: unknown
}

const SAME_TAP_MS = 2500
const LAUNCH_URL_KEY = 'corvane.tarvo.launch-url.v1'

/**
 * The last order taken in and when, so that one tap reported in two ways opens one page.
 */
let last = { orderId: '', at: 0 }
/** The order that was tapped before the phone stood ready. */
const asked = ref('')
/** What isn't there on this phone, or fails there, costs only the item on its lock screen. */
const ignore = () => undefined

/** Empty for an address that names no order. */
export function orderOfDeepLink(address = ''): string {
  try {
    const { protocol, host, pathname } = new URL(address)
    const [, kind, orderId = ''] = pathname.split('/')
    return protocol === 'velmora:' && host === 'tarvo' && kind === 'order' ? decodeURIComponent(orderId) : ''
  } catch {
    return ''
  }
}

export function openOrderFromOutside(given = ''): void {
  const orderId = given.trim()
  // Only the same id within 2.5 seconds is dropped; another order passes at once.
  if (!orderId || (orderId === last.orderId && Date.now() - last.at < SAME_TAP_MS)) return
  last = { orderId, at: Date.now() }
  asked.value = orderId
}

/**
 * In a phase other than 'ready' or 'unauthed' the id stays in the ref, and the watcher tries again
 * when the phase changes. Emptying the ref also lets the same order be asked for later, since
 * setting a ref to the value it already has wakes no watcher.
 */
function openAsked(phase: string): void {
  const orderId = asked.value
  // Without a user it is the order of somebody who has left.
  if (orderId && (phase === 'ready' || phase === 'unauthed')) asked.value = ''
  if (!orderId || phase !== 'ready') return
  const { appId, pageName, props } = currentRoute.value
  // The order is already in front, so no second page of it is opened.
  if (appId === TARVO_APP_ID && pageName === 'OrderDetail' && props?.orderId === orderId) return
  useShellNavigation().navigate(TARVO_APP_ID, 'OrderDetail', { orderId }, { transition: 'slide-forward' })
}

/** The phone names the address of its start again after every reload of the page. */
function isNewLaunch(url: string): boolean {
  // Session storage outlives a reload but not the session, so the same address counts as new in a
  // later one.
  const storage = new SessionStorageAdapter()
  try {
    if (storage.getItem(LAUNCH_URL_KEY) === url) return false
    storage.setItem(LAUNCH_URL_KEY, url)
  } catch {
    // Without storage the order opens once more.
  }
  return true
}

/** Lets the order on the lock screen lead into the app, and takes it away when the order is over. */
export function initTarvoProgressOpen(phase: Readonly<Ref<string>>): void {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell) return
  watch([asked, phase], ([, now]) => openAsked(now), { flush: 'sync' })
  // Orders whose end call went through, so that a changed list doesn't end them again. One that
  // failed is left out and is tried again at the next change or when the app becomes active.
  const ended = new Set<string>()

  function endFinished(orders: readonly TarvoOrder[] | null): void {
    // Without a list the record is emptied, and the finished orders of a later list are ended
    // anew.
    if (!orders) return ended.clear()
    for (const order of orders) {
      if (isOrderOver(order) && !ended.has(order.id)) {
        endProgressItem(order).then(() => ended.add(order.id), ignore)
      }
    }
  }
  watch(() => mirrors.tarvo.value.orders, endFinished, { immediate: true })
  const follow = platform === 'ios' ? followLiveActivities : followDeliveryNotifications
  follow(() => endFinished(mirrors.tarvo.value.orders))
}

/**
 * Runs the work on each report that the app is active, and not when it goes to the background.
 */
function onAppActive(work: () => void): void {
  addPluginListener<{ isActive: boolean }>('App', 'appStateChange', ({ isActive }) => {
    if (isActive) work()
  }).catch(ignore)
}

function followLiveActivities(endFinished: () => void): void {
  const endSettled = () =>
    getPlugin<{ endSettled(): Promise<void> }>(IOS_PROGRESS_PLUGIN).endSettled().catch(ignore)
  const openLink = ({ url }: { url?: string } = {}) => openOrderFromOutside(orderOfDeepLink(url))

  addPluginListener<PushToken>(IOS_PROGRESS_PLUGIN, 'pushToken', ({ orderId, token, contentState }) => {
    const [order, key] = [orderId?.trim(), token?.trim()]
    // A token is registered only with an order, a key that isn't blank and a content state.
    if (!order || !key || !contentState) return
    useTarvo().api.registerLiveActivityToken(order, key, contentState).catch(ignore)
  }).catch(ignore)
  void endSettled()
  getPlugin<AppPlugin>('App')
    .getLaunchUrl()
    .then((launch) => launch?.url && isNewLaunch(launch.url) && openLink(launch), ignore)
  addPluginListener('App', 'appUrlOpen', openLink).catch(ignore)
  onAppActive(() => {
    void endSettled()
    endFinished()
  })
}

function followDeliveryNotifications(endFinished: () => void): void {
  const open = ({ orderId }: { orderId?: string } = {}) => openOrderFromOutside(orderId)
  const consumeOpen = () =>
    getPlugin<{ consumeOpen(): Promise<{ orderId?: string } | undefined> }>(ANDROID_PROGRESS_PLUGIN)
      .consumeOpen()
      .then((opened) => open(opened ?? {}), ignore)
  // Asked for at the start and at each return to the app, beside the listener below. A tap that
  // comes both ways is caught by the time window in openOrderFromOutside, and an answer without an
  // order is ignored there.
  void consumeOpen()
  addPluginListener(ANDROID_PROGRESS_PLUGIN, 'openOrder', open).catch(ignore)
  onAppActive(() => {
    endFinished()
    void consumeOpen()
  })
}
