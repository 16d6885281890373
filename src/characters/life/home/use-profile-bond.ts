/*
 * Reads the bond between the acting player and the shown character, and passes its level and plate
 * on to the shared bond levels. Nothing here watches the character, so the page has to call `load`
 * itself. `hero` then joins the bond that was read with the shared level, which takes precedence.
 */
import { computed, onBeforeUnmount, ref, shallowRef, type Ref } from 'vue'
import type { Character } from '@/characters/data/character'
import { useRelationshipProgressionApi } from '@/core/root/use-relationship-progression-api'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { getBondLevel, markBondLevelNone, setBondLevel, setBondLevelPlate } from '../data/bond-levels'
import { isBondModeEnabled } from '../data/bond-mode'
import { bondErrorText } from '../data/bond-texts'
import type { NpcBond } from '../data/npc-bond'

/** The bond with the character that a page shows, if the two have one. */
export function useProfileBond(character: Readonly<Ref<Character | null>>) {
  const { characterId: player } = useEffectiveMask()
  const bond = shallowRef<NpcBond | null>(null)
  const isLoading = ref(false)
  const errorText = ref('')
  // Number of the newest load. An answer with an older number is dropped, so a slow reply for a
  // former character can't overwrite the present one.
  let latest = 0

  const isBondMode = computed(() => isBondModeEnabled(character.value?.cultivationType))

  async function load(): Promise<void> {
    const mine = ++latest
    const npcId = character.value?.id ?? ''
    bond.value = null
    errorText.value = ''
    // Set to false outside bond mode too, because a load still running from before may no longer
    // clear it.
    isLoading.value = isBondMode.value
    if (!isBondMode.value) return
    try {
      const found = await useRelationshipProgressionApi().fetchNpcBond(npcId)
      if (mine !== latest) return
      bond.value = found
      // An answer that isn't ready gives no level, even if it carries a bond, and is stored as
      // none.
      const level = found.status === 'ready' ? found.bond?.level : undefined
      if (found.plate) setBondLevelPlate(found.plate)
      if (level === undefined) markBondLevelNone(player.value ?? '', npcId)
      else setBondLevel(player.value ?? '', npcId, level, found.bond?.stage?.color ?? null)
    } catch (error) {
      if (mine === latest) errorText.value = bondErrorText(error)
    } finally {
      if (mine === latest) isLoading.value = false
    }
  }
  onBeforeUnmount(() => (latest += 1))

  /** For the head of the page. A level that rose meanwhile counts more than the one that was read. */
  const hero = computed(() => {
    if (!isBondMode.value) return null
    const ready = bond.value?.status === 'ready' ? bond.value : null
    // With a shared level of 5 and a read level of 4, the head shows 5, and the figures are the
    // read ones with 5 put in. A level without a ready bond stands alone, with null figures.
    const level = getBondLevel(player.value ?? '', character.value?.id ?? '') ?? ready?.bond?.level ?? null
    return {
      level,
      figures: level !== null && ready?.bond ? { ...ready.bond, level } : null,
      chips: [ready?.bond?.stage?.displayName, ready?.statusTag?.displayName].filter((name): name is string =>
        Boolean(name),
      ),
    }
  })

  return { bond, isLoading, errorText, isBondMode, hero, load }
}
