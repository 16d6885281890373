/*
 * Mounts the icon component with different entries to check which look wins and what the badge
 * reads, then checks what the styling composable adds for the desktop and the dock. The last test
 * fills the shared engagement and theme state first, because the styled entries are computed from
 * it.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { resolvedSlots } from '@/core/root/shell-profile'
import { handleEngagementSummaryEvent } from '@/core/root/engagement'
import CwAppIcon from './CwAppIcon.vue'
import { useAppIconStyling } from './use-app-icon-styling'

/**
 * The default id has a glyph in the pack; tests that need an app without a preset override it with
 * 'new'.
 */
const icon = (app: object, props = {}) =>
  mount(CwAppIcon, { props: { app: { appId: 'jianmian', ...app }, ...props } })

test('an icon is its picture, else its pack glyph, its font glyph, its emoji, or a window', async () => {
  const iconClass = 'ph-bold ph-heart'
  const shown = icon({ iconUrl: 'a.png', iconClass, iconEmoji: '🌷' }, { pack: true })
  expect(shown.find('img').exists()).toBe(true)
  // The picture's failure is triggered by hand to bring up the next look in line.
  await shown.find('img').trigger('error')
  expect(shown.find('img').exists()).toBe(false)
  // The pack's glyphs come through a dynamic import, so the svg can be looked up only once that
  // has settled.
  await vi.dynamicImportSettled()
  expect(shown.find('svg path').attributes('d')).toBeTruthy()
  // The failure belonged to 'a.png'; another address must get its own chance.
  await shown.setProps({ app: { appId: 'jianmian', iconUrl: 'b.png' } })
  expect(shown.find('img').exists()).toBe(true)

  // Without the `pack` prop the font glyph wins, although this app has a pack glyph too.
  expect(icon({ iconClass, iconEmoji: '🌷' }).find('i').classes()).toContain('ph-heart')
  expect(icon({ appId: 'new', iconEmoji: '🌷' }, { pack: true }).text()).toBe('🌷')
  expect(icon({ appId: 'new' }).find('i').classes()).toContain('ph-app-window')
})

test.each([
  [{ badge: 100 }, {}, '99+'],
  [{ badge: 7 }, { badge: 0 }, null],
  [{ badge: -1 }, {}, null],
  [{ badge: 3, badgeMode: 'dot' }, {}, ''],
  [{ badge: 3, badgeMode: 'dot' }, { badgeMode: 'count' }, '3'],
])('the badge of %o with %o reads %s', (app, props, text) => {
  // Null stands for no badge at all, '' for a dot without a number. A badge given as a prop beats
  // the app's own, even when it is 0.
  const badge = icon(app, props).find('.badge')
  expect(badge.exists() ? badge.text() : null).toBe(text)
})

test('the theme and what waits decorate an app by its place', () => {
  const badges = { 'shell.app.wechat': 4, 'shell.app.corvaneletter': 3, 'settings.update-notes': 1 }
  handleEngagementSummaryEvent({
    type: 'engagement.summary',
    unreadCount: 0,
    badges: Object.entries(badges).map(([scope, value]) => ({ scope, value, updatedAt: 'now' })),
  })
  // The desktop has no slot of its own here and falls back to the shared one, while the dock finds
  // its own.
  resolvedSlots.value = { 'system.icon.app.tarvo': 'both.png', 'system.icon.dock.app.tarvo': 'dock.png' }
  const { enhanceDesktopAppStyling: desktop, enhanceDockAppStyling: dock } = useAppIconStyling()
  const tarvo = { appId: 'tarvo', iconClass: 'own' }
  expect([desktop(tarvo), dock(tarvo)]).toMatchObject([
    { iconUrl: 'both.png', iconClass: null },
    { iconUrl: 'dock.png' },
  ])
  // The badge's scope doesn't contain this app's id, so this also covers the mapping from one to
  // the other.
  expect(desktop({ appId: 'rerazozivuriv' })).toMatchObject({
    badge: 4,
    iconClass: 'ph-bold ph-chat-teardrop-dots',
  })
  expect(desktop({ appId: 'corvaneletter' })).toMatchObject({ badge: 3, badgeMode: 'dot' })
  expect(desktop({ appId: 'settings' })).toMatchObject({ badge: 1, badgeMode: 'dot' })
  expect(desktop({ appId: 'jianmian' }).badge).toBeUndefined()
})
