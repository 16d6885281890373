/*
 * Builds the function that turns bond mode on or off for a character form. It reads the form and
 * reports changes through the effects, so the caller does the writing. The relationship replaced
 * on switching on is kept in the closure and used once when the mode is switched off.
 */
import { watch } from 'vue'
import type { StructuredProfile } from '@/characters/data/character'
import {
  coerceBondModeRelationship,
  cultivationTypeFor,
  isBondModeEnabled,
  relationshipAfterBondModeOff,
  type CultivationType,
} from '@/characters/life/data/bond-mode'

interface BondModeForm {
  readonly cultivationType: CultivationType
  readonly bondModeLocked?: boolean
  readonly structuredProfile: StructuredProfile
}

interface BondModeEffects {
  setType: (type: CultivationType) => void
  setRelationship: (relationship: string) => void
  toast: (text: string) => void
}

/** Bond mode takes preset relationships only; turned off again, it gives back what was there before. */
export function useBondModeSwitch(form: BondModeForm, effects: BondModeEffects): (on: boolean) => void {
  let kept: string | null = null
  watch(
    () => form.cultivationType,
    (type) => {
      // The type can also change without the function below. Once the mode is off, the remembered
      // relationship is dropped, so that it can't come back after a later switch.
      if (!isBondModeEnabled(type)) kept = null
    },
  )

  return (on) => {
    // A locked form and a switch to the present state do nothing; repeating "on" would otherwise
    // overwrite the remembered relationship with the coerced one.
    if (form.bondModeLocked || on === isBondModeEnabled(form.cultivationType)) return
    const current = form.structuredProfile.relationship
    const coerced = on ? coerceBondModeRelationship(current) : null
    // Has to read `kept` before the next line replaces it, with a new snapshot on switching on or
    // null on switching off.
    const relationship = coerced?.relationship ?? relationshipAfterBondModeOff(kept, current)
    kept = coerced?.snapshot ?? null
    effects.setType(cultivationTypeFor(on))
    // A missing relationship equals an empty one here and causes no update.
    if (relationship !== (current ?? '')) effects.setRelationship(relationship)
    if (coerced?.toast) effects.toast(coerced.toast)
  }
}
