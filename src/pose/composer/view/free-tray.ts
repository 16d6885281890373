/*
 * Runs the tray for posing by hand in free mode: choosing a person, a stance or a lift, or
 * starting over. `refreshTrays` decides which tray shows, and the buttons act through the app and
 * then bring the marks up to date.
 */
import { FREE_STANCES, type FreeStance } from '@/pose/engine/actions/free-pose'
import type { Composer } from '../composer'
import { onTap, setActive } from '../elements'
import { syncActionStatus } from '../poses/action-status'

const STANCE_WORDS: Readonly<Record<FreeStance, string>> = { stand: '站', sit: '坐', kneel: '跪', lie: '躺' }
/**
 * Multiplied by the button's `data-free-lift`: a value of -1 moves the person by -0.03.
 */
const LIFT_STEP = 0.03

function syncFreeTray({ app, findAll, freePerson }: Composer): void {
  const { stance } = app.getFreePose()[freePerson]
  for (const button of findAll('[data-free-person]')) {
    setActive(button, button.dataset.freePerson === freePerson)
  }
  for (const button of findAll('[data-free-stance]')) setActive(button, button.dataset.freeStance === stance)
}

/** What helps to pose by hand, in the look without a dock. */
export function refreshTrays(composer: Composer): void {
  const { app, find, state, isDock } = composer
  if (isDock) return
  // Both panels have to exist and be hidden. An open or absent one makes this false, and both
  // trays stay away.
  const isPosing = state.editMode && find('#prop-panel')?.hidden && find('#action-panel')?.hidden
  const isFree = app.isFreeMode()
  const [freeTray, jointTray] = [find('#free-tray'), find('#joint-tray')]
  // Free mode decides between the trays, so at most one of them is visible.
  if (freeTray) freeTray.hidden = !isPosing || !isFree
  if (jointTray) jointTray.hidden = !isPosing || isFree
  if (isPosing && isFree) syncFreeTray(composer)
}

function takeStance({ app, names, freePerson, showToast }: Composer, stance: FreeStance): void {
  // A refusal for `contact` gets no toast from here; other refusals do.
  const { ok, reason } = app.setFreeStance(freePerson, stance)
  if (ok) showToast(`${names[freePerson]} · ${STANCE_WORDS[stance]}`)
  else if (reason !== 'contact') showToast('这个姿势现在放不下')
}

export function resetFreeMode({ app, showToast }: Composer): void {
  app.resetFreeMode()
  showToast('自由模式已重置')
}

export function bindFreeTray(composer: Composer): void {
  const { app, findAll } = composer
  for (const button of findAll('#free-tray button')) {
    // Read once when binding. The first match of person, stance and lift decides what a tap does,
    // and a button with none of them resets the mode.
    const { freePerson, freeStance, freeLift } = button.dataset
    const stance = FREE_STANCES.find((name) => name === freeStance)
    onTap(button, () => {
      if (!app.isFreeMode()) return
      // The choice lives on the composer, so later stance and lift taps apply to this person.
      if (freePerson) composer.freePerson = freePerson === 'B' ? 'B' : 'A'
      else if (stance) takeStance(composer, stance)
      else if (freeLift) app.nudgeFreeLift(composer.freePerson, Number(freeLift) * LIFT_STEP)
      else resetFreeMode(composer)
      // Comes after the action, because it reads the person and stance then in force; a refused
      // stance leaves the old mark.
      syncFreeTray(composer)
      syncActionStatus(composer)
    })
  }
}
