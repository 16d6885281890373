/*
 * Decides what a step back does in the composer: it closes the first open layer it finds, and asks
 * about leaving when there is none. The taps on the question's buttons and the returned object
 * share the variable `leave`; once `close` has emptied it, neither can leave any more.
 */
import type { Composer } from '../composer'
import { openSheet } from '../dock/panels'
import { onBackdrop, onTap } from '../elements'
import { closePopover } from '../hands/hand-popover-state'
import { setShotPreview } from '../shot/last-shot'

export interface LeaveQuestion {
  /** Closes what lies on top; when nothing does, asks whether to leave. */
  back(): void
  close(): void
}

const isOpen = ({ find }: Composer, selector: string): boolean => find(selector)?.hidden === false

/**
 * Stops at the first layer it can close, so two open layers take two steps back.
 */
function closeTopLayer(composer: Composer): boolean {
  if (composer.photoFlow?.closeTopLayer()) return true
  if (isOpen(composer, '#shot-preview')) setShotPreview(composer, false)
  else if (isOpen(composer, '#hand-prop-popover')) closePopover(composer)
  else if (composer.sheet) openSheet(composer, null)
  else return false
  return true
}

export function setUpLeaveQuestion(composer: Composer, onBack?: () => void): LeaveQuestion {
  const question = composer.find('#leave-confirm')
  const show = (isShown: boolean) => {
    if (question) question.hidden = !isShown
  }
  let leave = onBack
  // With no question in the page it leaves at once; with no `leave` nothing happens.
  const ask = () => (question ? leave && show(true) : leave?.())
  if (onBack) {
    const button = composer.find('#stage-back-button')
    if (button) button.hidden = false
    onTap(button, ask)
    onTap(composer.find('#leave-confirm-ok'), () => {
      show(false)
      leave?.()
    })
    onTap(composer.find('#leave-confirm-cancel'), () => show(false))
    onBackdrop(question, () => show(false))
  }
  return {
    back() {
      if (isOpen(composer, '#leave-confirm')) show(false)
      else if (!closeTopLayer(composer)) ask()
    },
    close() {
      leave = undefined
      show(false)
    },
  }
}
