/*
 * Takes a page from being opened to a component, a loading label or an error, and exposes these as
 * refs. A change of page or a retry goes through restart() to start(); a failed load goes to
 * failLoading(), which tries again once, then considers reloading the document, and only then
 * shows the error. Each load has a number, and whatever finishes under an old number is dropped.
 */
import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import type { Component } from 'vue'
import { frameDrawn } from '@/platform/frame-drawn'
import { failureMessage } from '@/platform/startup/failure-message'
import { isLazyPage } from '@/shell/navigation/app-registry'
import type { AppPage } from '@/shell/navigation/app-registry'
import { transitionDirection } from '@/shell/navigation/route-stack'
import { keepPageForReload } from '@/shell/navigation/page-after-reload'
import type { Fields } from './page-failure-report'
import { claimStaleChunkReload } from './stale-chunk'

const AUTO_RETRY_MS = 250

export type FailurePhase = 'loader' | 'render'

export interface AsyncPageOptions {
  page: () => AppPage
  loadingDelayMs: () => number
  onResolved: () => void
  report: (fields: Fields) => void
  reloadDocument?: () => void
}

/** Loads one page: a second attempt by itself, the loading label only when it takes long, an error after that. */
export function useAsyncPage({
  page,
  loadingDelayMs,
  onResolved,
  report,
  reloadDocument = () => {
    keepPageForReload()
    location.reload()
  },
}: AsyncPageOptions) {
  const resolved = shallowRef<Component | null>(null)
  const failure = ref<FailurePhase | null>(null)
  const isLabelVisible = ref(false)
  /** The key of the shown page: a new attempt mounts it afresh. */
  const attempt = ref(0)
  // Raised by each start and on disposal; after every await a load compares its own number with
  // it.
  let load = 0
  // One automatic attempt for each page or manual retry; restart() gives it back.
  let canRetryAlone = true
  let labelTimer: ReturnType<typeof setTimeout> | undefined
  let retryTimer: ReturnType<typeof setTimeout> | undefined

  function hideLabel(): void {
    // The timer goes too, or the label would appear over a page that is already done.
    clearTimeout(labelTimer)
    isLabelVisible.value = false
  }

  function awaitLabel(): void {
    hideLabel()
    labelTimer = setTimeout(() => (isLabelVisible.value = true), loadingDelayMs())
  }

  function succeed(): void {
    hideLabel()
    failure.value = null
    onResolved()
  }

  async function start(): Promise<void> {
    const current = ++load
    const wanted = page()
    failure.value = null
    resolved.value = null
    awaitLabel()
    const ready = isLazyPage(wanted) ? wanted.loaded : wanted
    // A page that is a plain component or has been loaded before appears without waiting. The
    // second check also tells TypeScript that `wanted` has a loader from here on.
    if (ready || !isLazyPage(wanted)) {
      resolved.value = ready ?? null
      succeed()
      return
    }
    try {
      // Asking for a page's many files takes a slow phone 100 ms; the page begins to move before that.
      if (transitionDirection.value !== 'none') await frameDrawn()
      // The page may have changed while the frame was drawn; its files are then not asked for.
      if (current !== load) return
      const module = await wanted.loader()
      if (current !== load) return
      resolved.value = module.default
      succeed()
    } catch (error) {
      // The error of a load that has been overtaken is neither shown nor reported.
      if (current === load) await failLoading(failureMessage(error), current)
    }
  }

  async function failLoading(error: string, current: number): Promise<void> {
    hideLabel()
    report({ error, phase: 'loader', autoRetry: canRetryAlone })
    // `failure` stays null here, so the user sees no error between the two attempts.
    if (canRetryAlone) {
      canRetryAlone = false
      retryTimer = setTimeout(startAfresh, AUTO_RETRY_MS)
      return
    }
    // The check asks the server and may take seconds, so the label gets its chance again.
    awaitLabel()
    const reloads = await claimStaleChunkReload(error)
    if (current !== load) return
    hideLabel()
    // On a reload `failure` stays null, so no error flashes up before the document goes.
    if (reloads) reloadDocument()
    else failure.value = 'loader'
  }

  function startAfresh(): void {
    attempt.value += 1
    void start()
  }

  function restart(begin: () => void): void {
    // A pending automatic attempt would otherwise start a second load on top of this one.
    clearTimeout(retryTimer)
    canRetryAlone = true
    begin()
  }

  function failRendering(error: unknown): void {
    hideLabel()
    failure.value = 'render'
    report({ error: failureMessage(error), phase: 'render' })
  }

  // `immediate` makes this the first load as well. A new page leaves `attempt` as it is; only
  // startAfresh raises it.
  watch(page, () => restart(() => void start()), { immediate: true })
  onScopeDispose(() => {
    // Makes a load still under way outdated, so it changes nothing after disposal.
    load += 1
    clearTimeout(retryTimer)
    clearTimeout(labelTimer)
  })

  return {
    resolved,
    failure,
    isLabelVisible,
    attempt,
    awaitLabel,
    failRendering,
    /** The page is through its own, maybe asynchronous, setup. */
    finishSetup: () => {
      // A render failure may come before the setup ends, and succeed() would wipe it out.
      if (!failure.value) succeed()
    },
    retry: () => restart(startAfresh),
  }
}
