/*
 * Checks the filled app registry as a whole: importing registrations for its side effect registers
 * the apps, and the tests then ask the registry by id and page name.
 */
import { describe, expect, it } from 'vitest'
import { getRegisteredApp, isDockHomeRoute, resolveAppPage } from './navigation/app-registry'
import { createRouteEntry } from './navigation/route-entry'
import './registrations'

/**
 * Written out by hand, so an app that drops out of the registrations fails the first test. A newly
 * registered app isn't covered until its id is added.
 */
const APP_IDS = [
  'common',
  'rerazozivuriv',
  'settings',
  'theme_center',
  'char_manager',
  'mask_manager',
  'notification_center',
  'dovuvarozire',
  'zizeruzerozora',
  'veridezi',
  'tuijian',
  'jianmian',
  'corvaneletter',
  'ziverorozuz',
  'radezazeravavu',
  'tarvo',
  'vidavodidoraredezid',
  'corvanepet',
  'character_moment',
  'zovadudureveviv',
]

describe('the apps of the phone', () => {
  it('open on a page that exists', () => {
    for (const appId of APP_IDS) {
      const app = getRegisteredApp(appId)
      expect(app?.appId).toBe(appId)
      for (const page of [app!.defaultPage, ...(app!.dockHomePages ?? [])]) {
        expect(resolveAppPage(appId, page), `${appId} ${page}`).not.toBeNull()
      }
    }
  })

  it('keep the dock on four first pages only', () => {
    // The result follows the order of APP_IDS, so the expected list below depends on it.
    const docked = APP_IDS.flatMap((appId) =>
      Object.keys(getRegisteredApp(appId)!.pages)
        .filter((page) => isDockHomeRoute(createRouteEntry(appId, page)))
        .map((page) => `${appId}/${page}`),
    )
    expect(docked).toEqual([
      'rerazozivuriv/Layout',
      'settings/SettingsHome',
      'tuijian/Layout',
      'vidavodidoraredezid/Home',
    ])
  })

  it('know nothing of pages that no app names', () => {
    expect(resolveAppPage(null, 'HomeScreen')).toBeNull()
    // Plain objects inherit constructor from Object.prototype, so a lookup that ignores ownership
    // would find something here.
    expect(resolveAppPage('settings', 'constructor')).toBeNull()
    expect(resolveAppPage('nowhere', 'Home')).toBeNull()
  })
})
