/*
 * Couples the bond switch of the creation flow to the relationship field, since the mode accepts
 * only preset relationships. Initialize chooses a first relationship and then asks setEnabled,
 * which checks for support and hands over to turnOn; that replaces or refuses a custom
 * relationship. A remembered draft value waits for the next initialize, while restoreLocked,
 * restoreEditable and applySaved write the state directly. Reset raises a generation number, by
 * which a switch that is still waiting learns that it is out of date.
 */
import { reactive, type InjectionKey } from 'vue'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { bondModeTexts, isBondModeNativeSupported } from '@/characters/life/data/bond-mode'
import { trimmedText } from '@/platform/read-values'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { CreateFlowState } from '../../flow/create-flow-state'

export const RELATIONSHIP_BOND: InjectionKey<RelationshipBond> = Symbol('writer-relationship-bond')

export type RelationshipBond = ReturnType<typeof createRelationshipBond>

const USUAL_RELATIONSHIP = '恋人'

export function defaultRelationshipFor(current: string, writerDefault: string): string | null {
  // Blanks count as no relationship, and a blank default gives null, so the caller has nothing
  // empty to write.
  return current.trim() ? null : writerDefault.trim() || null
}

/** What takes the place of a relationship that bond mode doesn't know. */
export function bondReplacementRelationship(
  current: string,
  presets: readonly string[],
  writerDefault: string,
): string | null {
  // With the presets 恋人 and 朋友 and the default 恋人, a current 笔友 gives 恋人, while 朋友 gives null
  // because it can stay. Null also comes back when the default itself is no preset, so turnOn has
  // to tell these cases apart.
  if (!current.trim() || presets.includes(current.trim())) return null
  return presets.includes(writerDefault.trim()) ? writerDefault.trim() : null
}

/** The relationship with which a new character begins; '' when the form names none. */
export function startingRelationship(field?: EditorTemplateField): string {
  const offers = (value: string) => field?.options.some((option) => option.value === value)
  const writerDefault = trimmedText(field?.ui.writerDefaultValue)
  return [writerDefault, USUAL_RELATIONSHIP].find((value) => value && offers(value)) ?? ''
}

/** Whether a relationship changes as the two get closer, and all that follows from it for the relationship. */
export function createRelationshipBond(rp: CreateFlowState, { previewOnly = false } = {}) {
  const bond = reactive({ enabled: false, changing: false, locked: false })
  let isInitialised = false
  /** From a stored draft, for the next `initialize`. */
  let restored: boolean | null = null
  let generation = 0

  const presets = () => rp.relationshipField?.options.map(({ value }) => value) ?? []
  const writerDefault = () => trimmedText(rp.relationshipField?.ui.writerDefaultValue)

  function turnOn(): boolean {
    const current = rp.text('relationship')
    const replacement = bondReplacementRelationship(current, presets(), writerDefault())
    // Refusing comes before the switch is set, so the user's own relationship stays and the mode
    // stays off.
    if (current && !replacement && !presets().includes(current)) {
      showCwGlobalToast(bondModeTexts.toastCustomReplacementRequired)
      return false
    }
    bond.enabled = true
    if (replacement) {
      rp.setField('relationship', replacement)
      showCwGlobalToast(`羁绊模式不支持自定义关系，已切换为【${replacement}】`)
    }
    return true
  }

  /** True when the mode is now as wanted. */
  async function setEnabled(wanted: boolean): Promise<boolean> {
    if (bond.changing) return false
    if (wanted === bond.enabled) return true
    if (bond.locked) {
      showCwGlobalToast(bondModeTexts.toastLocked)
      return false
    }
    // A reset during the await below makes this number stale; the call then returns false without
    // touching the state of the next character.
    const mine = generation
    bond.changing = true
    try {
      if (wanted && !previewOnly && !(await isBondModeNativeSupported())) {
        showCwGlobalToast(bondModeTexts.toastRequiresAppUpdate)
        return false
      }
      if (mine !== generation) return false
      if (wanted) return turnOn()
      bond.enabled = false
      return true
    } finally {
      // After a reset the flag may already belong to a newer switch, so an outdated call leaves it
      // alone.
      if (mine === generation) bond.changing = false
    }
  }

  /** A new character begins with bond mode on, and with a relationship that fits it. */
  async function initialize(): Promise<void> {
    if (bond.locked) return
    if (restored !== null) {
      const wanted = restored
      restored = null
      isInitialised = true
      await setEnabled(wanted)
      return
    }
    if (bond.enabled || isInitialised || !rp.template) return
    // Set before the await, so a second call in the meantime does nothing. It stays set even if
    // the mode can't be turned on, and then only the chosen relationship remains.
    isInitialised = true
    const start = startingRelationship(rp.relationshipField)
    const relationship = defaultRelationshipFor(rp.text('relationship'), start)
    if (relationship) rp.setField('relationship', relationship)
    await setEnabled(true)
  }

  function restore(enabled: boolean, locked: boolean): void {
    isInitialised = true
    restored = null
    Object.assign(bond, { enabled, locked })
  }

  // The methods go onto the reactive object itself, so enabled, changing and locked stay live for
  // whoever holds the bond.
  return Object.assign(bond, {
    setEnabled,
    initialize,
    rememberRestoredBond: (value: boolean): void => void (restored = value),
    restoreLocked: (enabled: boolean): void => restore(enabled, true),
    restoreEditable: (enabled: boolean): void => restore(enabled, false),
    // Skips setEnabled, and with it the support check and the replacement: the saved pair is taken
    // as given and the lock is lifted.
    applySaved(enabled: boolean, relationship: string): void {
      Object.assign(bond, { enabled, locked: false })
      rp.setField('relationship', relationship.trim())
    },
    reset(): void {
      generation += 1
      isInitialised = false
      restored = null
      Object.assign(bond, { enabled: false, changing: false, locked: false })
    },
  })
}
