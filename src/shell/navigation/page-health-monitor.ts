/*
 * Watches one page from its opening and reports whether content appears. Timers look at the page
 * at fixed checkpoints; the first look without content reports it blank, and the first with
 * content reports either a recovery or plain first content. The page may also announce its content
 * itself, which ends the checks' work. Reports go out when the browser is idle, and none after
 * `stop`.
 */
import type { Ref } from 'vue'
import { clientEnvironmentSnapshot, trackJourneyEvent } from '@/platform/journey-events'
import { runWhenIdle } from '@/platform/when-idle'
import {
  firstVisibleContentSelector,
  isElementVisiblyRendered,
  PAGE_HEALTH_CHECKPOINTS_MS,
} from './page-probes'

type Fields = Record<string, unknown>

export interface PageHealthMonitorOptions {
  rootRef: Readonly<Ref<HTMLElement | null | undefined>>
  /** Part of every report, usually the page's `PageContext`. */
  context: object
  contentSelector?: string
  /** More fields for every report, read when it is sent. */
  extra?: () => Fields
  /** Reports only a blank page and its recovery. */
  suppressLifecycleEvents?: boolean
  /** Why the page is blank, as far as it knows. */
  blankStage?: () => string | null
}

export interface PageHealthMonitor {
  markMounted: (fields?: Fields) => void
  markContentVisible: (fields?: Fields) => void
  stop: () => void
}

/** Reports a page that opened but shows nothing, and when content comes after all. */
export function createPageHealthMonitor(options: PageHealthMonitorOptions): PageHealthMonitor {
  const { rootRef, context, contentSelector, extra, suppressLifecycleEvents = false, blankStage } = options
  const startedAt = Date.now()
  let isStopped = false
  let hasContent = false
  let wasBlank = false

  // Later fields win over earlier ones of the same name, so `fields` can override `extra` and the
  // context. `elapsedMs` is taken when the report leaves, so it may exceed the checkpoint's time.
  function send(eventName: string, fields: Fields = {}): void {
    runWhenIdle(() => {
      // Tested inside the idle callback, so that `stop` also holds back reports already queued.
      if (isStopped) return
      trackJourneyEvent(eventName, {
        ...clientEnvironmentSnapshot(),
        ...context,
        elapsedMs: Date.now() - startedAt,
        ...extra?.(),
        ...fields,
      })
    })
  }

  function sendLifecycle(eventName: string, fields?: Fields): void {
    if (!suppressLifecycleEvents) send(eventName, fields)
  }

  function markContentVisible(fields: Fields = {}): void {
    // Content counts once, whether a check or the page itself saw it first.
    if (isStopped || hasContent) return
    hasContent = true
    // A recovery is sent even when lifecycle events are suppressed, as the blank report before it
    // was.
    if (wasBlank) send('page.blank_recovered', fields)
    else sendLifecycle('page.health_first_content', fields)
  }

  function check(checkpointMs: number): void {
    if (hasContent) return
    const root = rootRef.value
    const visibleSelectorMatched = root ? firstVisibleContentSelector(root, contentSelector) : null
    // Content inside a root that is itself not visible doesn't count.
    if (root && visibleSelectorMatched && isElementVisiblyRendered(root)) {
      markContentVisible({ checkpointMs, visibleSelectorMatched })
      return
    }
    // A page is reported blank once; later checks go on only to notice a recovery.
    if (wasBlank) return
    wasBlank = true
    send('page.blank_suspected', {
      checkpointMs,
      blankStage: blankStage?.() ?? null,
      hasRoot: Boolean(root),
      visibleSelectorMatched,
      activeElementTag: document.activeElement?.tagName ?? null,
      rootRect: root ? rectOf(root) : null,
    })
  }

  sendLifecycle('page.health_opened')
  // The checks start at creation, not at `markMounted`, so a page that never mounts is reported as
  // well, with `hasRoot` false.
  const timers = PAGE_HEALTH_CHECKPOINTS_MS.map((delay) => setTimeout(() => check(delay), delay))

  return {
    markMounted: (fields) => sendLifecycle('page.health_mounted', fields),
    markContentVisible,
    stop() {
      isStopped = true
      timers.forEach((timer) => clearTimeout(timer))
    },
  }
}

/**
 * A DOMRect keeps its values in prototype getters, which a spread would miss, so they are copied
 * by name.
 */
function rectOf(element: Element): Fields {
  const { x, y, width, height, top, right, bottom, left } = element.getBoundingClientRect()
  return { x, y, width, height, top, right, bottom, left }
}
