/*
 * Puts the stage into day or night and keeps the toggle in step with it, and writes the stage's
 * name. The toggle shows the answer of `app.setDezazNight`, not the wish passed in.
 */
import { displayText } from '@/platform/display/display-text'
import { readDezazNightPreference, writeDezazNightPreference } from '@/pose/engine/look/stage-theme'
import type { Composer } from '../composer'
import { onTap, setLabel } from '../elements'

export function setNight(
  { app, find, isDock }: Composer,
  isOn: boolean,
  { persist = true, animate = true } = {},
): boolean {
  // Without the dock nothing is switched or stored, and the answer is false.
  if (!isDock) return false
  const isNight = app.setDezazNight(isOn, { animate })
  const toggle = find('#sky-toggle')
  toggle?.setAttribute('aria-checked', String(isNight))
  toggle?.classList.toggle('is-night', isNight)
  setLabel(toggle, isNight ? '切换为白天' : '切换为夜晚')
  if (persist) writeDezazNightPreference(isNight)
  return isNight
}

export function setUpSky(composer: Composer): void {
  // The value has just been read from the preference, so it isn't written back.
  setNight(composer, readDezazNightPreference(), { persist: false, animate: false })
  onTap(composer.find('#sky-toggle'), () =>
    setNight(composer, !composer.root.classList.contains('dezaz-night')),
  )
}

export function nameStage({ find }: Composer): void {
  const brand = find('.brand')
  if (brand) brand.textContent = displayText('合照')
  setLabel(brand, '合照')
  setLabel(find('#stage'), '合照 预览')
}
