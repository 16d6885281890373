/*
 * Decides when to show the sheet that asks about the user's age, and handles its answers. Changes
 * to phase, route, user, gates or chat disclosures start a review, which fetches the gates, asks
 * iOS for its store country if the gates want that, and then schedules or hides the sheet. Both
 * waits can be overtaken, so a counter lets only the newest review go on. The sheet is marked as
 * shown when it appears, not when it is answered.
 */
import { computed, onScopeDispose, readonly, ref, watch } from 'vue'
import {
  complianceGatesRevision,
  fetchComplianceGates,
  getComplianceGates,
} from '@/core/compliance/compliance-gates'
import { detectPlatformRuntime } from '@/platform/bridge'
import { meUser } from '@/platform/me-record'
import { currentRoute } from '@/shell/navigation/route-stack'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { getStorefrontCountryOnce, invalidateStorefrontLookup } from '../data/ios-storefront'
import {
  ackYouthDisclosureAdultNow,
  ageDisclosureRevision,
  canConfirmAdultForUser,
  isYouthDisclosureDue,
  isYouthDisclosureExemptPage,
  markYouthDisclosureShown,
  shouldReshowYouthDisclosure,
  youthDisclosureAudience,
} from '../data/youth-disclosure-rules'

interface YouthDisclosureDeps {
  phase: () => string
  /** The app is in the foreground. */
  isActive: () => boolean
  /** The phone is there to be used; nothing covers it. */
  isSettled: () => boolean
  /**
   * Called only after the server step succeeded, with the user who confirmed.
   */
  onAcknowledged: (userId: string) => void
}

/** In the phone app, asks now and then whether the user is an adult, and shows the way to youth mode. */
export function useYouthDisclosureScheduler({
  phase,
  isActive,
  isSettled,
  onAcknowledged,
}: YouthDisclosureDeps) {
  const { nativeShell, platform } = detectPlatformRuntime()
  const { navigate } = useShellNavigation()
  const visible = ref(false)
  const userId = () => meUser.value?.id ?? ''

  /** Undefined while the phone hasn't said which store it uses. */
  let storefront: string | null | undefined
  const asksStorefront = () =>
    platform === 'ios' && getComplianceGates().iosNonChinaStorefrontSkipYouthDisclosure
  // Null stands both for a country that isn't asked for and for one that isn't known.
  const isDue = () =>
    isYouthDisclosureDue(userId(), meUser.value, asksStorefront() ? (storefront ?? null) : null)

  // Returns the first reason not to show the sheet, or an empty string when it may come. A pending
  // storefront is tested before isDue, which would otherwise judge with null.
  function skipReason(): string {
    const { appId, pageName } = currentRoute.value
    if (!nativeShell) return 'not_native'
    if (!userId()) return 'no_user'
    if (asksStorefront() && storefront === undefined) return 'storefront_pending'
    if (!isDue()) return 'not_needed'
    if (!shouldReshowYouthDisclosure(userId())) return 'reshow_wait'
    if (phase() !== 'ready' || !isSettled() || !isActive()) return 'not_stable'
    return isYouthDisclosureExemptPage(appId, pageName) ? 'deferred_route' : ''
  }

  let lastLine = ''
  function log(decision: string): void {
    const ack = meUser.value?.youthDisclosureAdultAckAt ?? 'null'
    const gates = getComplianceGates().youthDisclosureEnabled
    const line = `[cw-youth-disclosure] ${decision} gates=${gates} ack=${ack} phase=${phase()}`
    // Reviews run often, so a line equal to the last one isn't printed again.
    if (line !== lastLine) console.info(line)
    lastLine = line
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  // Each call starts the wait anew: with a delay of 2 s, a page change after 1.5 s means another
  // full 2 s.
  function schedule(): void {
    clearTimeout(timer)
    const reason = skipReason()
    if (reason) {
      if (phase() === 'ready') log(`skip:${reason}`)
      return
    }
    const delay = Math.max(0, Math.round(getComplianceGates().youthDisclosureDelaySeconds * 1000))
    log(`schedule delay=${delay}ms`)
    timer = setTimeout(() => {
      // Things may have changed during the delay, so the reasons are checked once more before
      // showing.
      if (skipReason()) return
      markYouthDisclosureShown(userId())
      visible.value = true
      console.info('[cw-youth-disclosure] show')
    }, delay)
  }

  function hide(): void {
    clearTimeout(timer)
    visible.value = false
  }

  /** Rises with every change, so that a review that waited for an answer gives up. */
  let run = 0
  let gatesPhase: string | null = null
  async function review(): Promise<void> {
    const mine = ++run
    if (!isActive()) {
      clearTimeout(timer)
      // Back to undefined, so that the store is asked again when the app returns; the user may
      // have switched it meanwhile.
      storefront = undefined
      invalidateStorefrontLookup()
      return
    }
    // Forces a fresh fetch on the first review and when the phase turns ready. From 'ready' to
    // 'ready', as on a page change, no refresh is forced.
    const refresh = gatesPhase === null || (phase() === 'ready' && gatesPhase !== 'ready')
    // Set before the wait, so a review that overtakes this one doesn't force a second refresh.
    gatesPhase = phase()
    await fetchComplianceGates({ refresh })
    if (mine !== run) return
    if (asksStorefront() && storefront === undefined) {
      // An earlier timer must not fire while the country is still unknown.
      clearTimeout(timer)
      const country = await getStorefrontCountryOnce()
      if (mine !== run) return
      storefront = country
    }
    // An open sheet stays through page changes and goes only when it is no longer due.
    if (!visible.value) schedule()
    else if (!isDue()) hide()
  }

  if (nativeShell) {
    watch(
      [
        phase,
        isActive,
        isSettled,
        meUser,
        visible,
        () => currentRoute.value.routeKey,
        complianceGatesRevision,
        ageDisclosureRevision,
      ],
      review,
      { immediate: true },
    )
  }
  onScopeDispose(() => {
    // A review still waiting then finds a newer number and sets no timer after the scope has
    // ended.
    run += 1
    clearTimeout(timer)
  })

  return {
    visible: readonly(visible),
    sheetVariant: computed(() => youthDisclosureAudience(meUser.value)),
    /** It is still to come, so that other news wait for it. */
    async isAwaited(): Promise<boolean> {
      if (!nativeShell) return false
      await fetchComplianceGates()
      // Asks for itself, as the shared storefront may not be filled yet.
      const country = asksStorefront() ? await getStorefrontCountryOnce() : null
      return isYouthDisclosureDue(userId(), meUser.value, country) && shouldReshowYouthDisclosure(userId())
    },
    async acknowledge(): Promise<void> {
      // Kept from before the request, so that the callback names the user who confirmed even if
      // the record changes meanwhile.
      const id = userId()
      if (!id) return
      if (!canConfirmAdultForUser(meUser.value)) {
        navigate('settings', 'RealNameVerification', { returnTo: 'youth_disclosure_ack' })
        return hide()
      }
      // A rejection counts like a false answer: the sheet stays open for another try.
      if (!(await ackYouthDisclosureAdultNow().catch(() => false))) {
        return showCwGlobalToast('确认失败，请重试')
      }
      hide()
      onAcknowledged(id)
    },
    openYouthSettings(): void {
      navigate('settings', 'YouthModeSettings')
      hide()
    },
  }
}
