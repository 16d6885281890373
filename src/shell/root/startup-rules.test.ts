/*
 * Tests the two startup decisions as tables: each row lays its changed inputs over a base case, so
 * the row shows what tips the decision.
 */
import { expect, test } from 'vitest'
import { decideInitialRoute, isStartupBlocking } from './startup-rules'

/**
 * By itself this base doesn't block: it is connected, nothing loads and no persona is awaited.
 * hasRenderableShell has to be false, since a cached shell would end the check before the other
 * inputs count.
 */
const waiting = {
  runtimeReady: true,
  hasRenderableShell: false,
  wsState: 'connected' as const,
  hasConnectedOnce: true,
  shellLoading: false,
  waitingMaskProjection: false,
}

test.each([
  ['a cached home screen never waits', { hasRenderableShell: true, shellLoading: true }, false],
  ['the first connection is awaited', { wsState: 'disconnected' as const, hasConnectedOnce: false }, true],
  ['a later drop is not', { wsState: 'disconnected' as const }, false],
  ['a load is awaited', { shellLoading: true }, true],
  ['unless the gateway reconnects', { shellLoading: true, wsState: 'reconnecting' as const }, false],
  ['the persona is awaited', { waitingMaskProjection: true }, true],
])('%s', (_, inputs, blocking) => {
  expect(isStartupBlocking({ ...waiting, ...inputs })).toBe(blocking)
})

/**
 * Without changes this leads to wechat-list, so the rows that end in home or defer prove the
 * effect of what they override.
 */
const warm = {
  phase: 'ready' as const,
  isBlocking: false,
  isNativeShell: false,
  safeStartStatus: 'none' as const,
  hasPendingNotificationNavigation: false,
  hasPostOnboardingNavigation: false,
  onHomeScreen: true,
  hadSessionAtStartup: true,
}

// The native shell row changes two inputs, because checking defers only when isNativeShell is
// true.
test.each([
  ['warm start', {}, 'wechat-list'],
  ['fresh login', { hadSessionAtStartup: false }, 'home'],
  ['tapped notification', { hasPendingNotificationNavigation: true }, 'home'],
  ['safe start asked for', { safeStartStatus: 'requested' as const }, 'home'],
  ['native shell still asks', { isNativeShell: true, safeStartStatus: 'checking' as const }, 'defer'],
  ['still blocking', { isBlocking: true }, 'defer'],
])('%s leads to %s', (_, inputs, route) => {
  expect(decideInitialRoute({ ...warm, ...inputs })).toBe(route)
})
