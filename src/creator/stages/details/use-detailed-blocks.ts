/*
 * Holds the blocks and their catalog and keeps them in step with the profile, where they are
 * stored both as a list and as the `role_summary` text. `load` waits for the template, resolves
 * the catalog and reads the stored blocks with it; until then changes from outside are ignored.
 * Later a watcher takes over lists that others write to the profile. Edits made here pass through
 * `commit`, which checks the limits before it writes anything.
 */
import { computed, onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import { DETAILED_SETTINGS_PAGE_MAX } from '@/characters/data/profile-limits'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import {
  countDetailedBlockLength,
  countDetailedSettingsPageLength,
  detailedBlockMaxLength,
} from '../../data/detailed-block-view'
import {
  DETAILED_BLOCKS_KEY,
  ensureAlwaysBlocks,
  normalizeDetailedBlocks,
  sortDetailedBlocks,
  type DetailedSettingBlock,
} from '../../data/detailed-blocks'
import {
  normalizeDetailedSettingCatalog,
  resolveDetailedSettingCatalog,
  type DetailedSettingCatalog,
} from '../../data/detailed-setting-catalog'
import { shouldRewriteRoleSummaryOnPronounChange } from '../../data/role-summary-parts'
import { detailedBlocksFromProfile, serializeRoleSummary } from '../../data/role-summary-text'
import { profileSplitDecision } from '../../data/writer-fields'
import type { CreateFlowState } from '../../flow/create-flow-state'

/** Texts outside the blocks that share the page's room with them. */
export interface SpokenTexts {
  catchphrase: string
  expressionStyle: string
}

interface Options {
  strictTemplateConfig: boolean
  /** Whoever writes in a block isn't interrupted by a change from outside. */
  isBlockOpen: () => boolean
}

export type DetailedBlocks = ReturnType<typeof useDetailedBlocks>

/** The blocks of a character's long description. They change only through `commit`, which keeps the limits. */
export function useDetailedBlocks(rp: CreateFlowState, { strictTemplateConfig, isBlockOpen }: Options) {
  // Only a start value: `load` replaces it with the catalog of the template.
  const catalog = shallowRef<DetailedSettingCatalog>(
    strictTemplateConfig ? [] : normalizeDetailedSettingCatalog(null),
  )
  const blocks = shallowRef<DetailedSettingBlock[]>([])
  const isReady = ref(false)
  // Key of the template read last. It keeps `load` from reading again, over the user's edits, when
  // only `loading` has changed.
  let loadedTemplate = ''
  let isGone = false
  onBeforeUnmount(() => (isGone = true))

  const spoken = (): SpokenTexts => ({
    catchphrase: rp.text('catchphrase'),
    expressionStyle: rp.text('expression_style'),
  })
  const pageLengthOf = (list: readonly DetailedSettingBlock[], texts = spoken()) =>
    countDetailedSettingsPageLength(list, catalog.value, texts.catchphrase, texts.expressionStyle)
  const textOf = (list: readonly DetailedSettingBlock[]) => serializeRoleSummary(list, catalog.value)
  // Compares by content, since an equal list may arrive as another array. A list written by
  // `commit` comes back through the watcher and has to be recognized.
  const isSame = (list: unknown) => JSON.stringify(list) === JSON.stringify(blocks.value)

  function readProfile(stored: unknown): void {
    const decision = profileSplitDecision(rp.profile)
    const read = detailedBlocksFromProfile(stored, rp.text('role_summary'), catalog.value, decision)
    blocks.value = ensureAlwaysBlocks(read, catalog.value)
    // Reading may add or repair blocks, so the result is written back, but only if it differs from
    // what is stored.
    if (!isSame(rp.profile[DETAILED_BLOCKS_KEY])) rp.setField(DETAILED_BLOCKS_KEY, blocks.value)
  }

  function load(): void {
    const { template, loading } = rp
    if (!template || loading || template.key === loadedTemplate || isGone) return
    loadedTemplate = template.key
    const summary = template.fields.find(({ key }) => key === 'role_summary')
    // The catalog has to be set before the profile is read, as `readProfile` interprets the stored
    // blocks with it.
    catalog.value = resolveDetailedSettingCatalog(summary?.ui.detailedSettingCatalog)
    readProfile(rp.profile[DETAILED_BLOCKS_KEY])
    isReady.value = true
  }
  // Runs at once during setup too, so a template that is already there gives ready blocks without
  // waiting for a change.
  watch(() => [rp.template, rp.loading], load, { immediate: true })

  function takeOutsideChange(stored: unknown): void {
    if (!isReady.value || !Array.isArray(stored)) return
    // An emptied list counts even while a block is open, since this comes before that check. The
    // blocks are then rebuilt from `role_summary`; if none had text there is nothing to reset.
    if (!stored.length) {
      if (blocks.value.some(({ content }) => content.trim())) readProfile([])
      return
    }
    if (isBlockOpen()) return
    const normalized = normalizeDetailedBlocks(stored, catalog.value)
    if (normalized.length && !isSame(normalized)) blocks.value = normalized
  }
  watch(() => rp.profile[DETAILED_BLOCKS_KEY], takeOutsideChange)

  // Readiness and pronoun are watched together because the decision needs the earlier value of
  // both. Only the text is written anew; the blocks stay as they are.
  watch(
    () => [isReady.value, rp.pronoun] as const,
    ([ready, pronoun], [wasReady, previousPronoun]) => {
      const roleSummary = rp.text('role_summary')
      const catalogEmpty = !catalog.value.length
      const change = { ready, wasReady, pronoun, previousPronoun, catalogEmpty, roleSummary }
      if (shouldRewriteRoleSummaryOnPronounChange(change)) rp.setField('role_summary', textOf(blocks.value))
    },
  )

  /** A block that is too long already may still become shorter. */
  function outgrowsItself(block: DetailedSettingBlock): boolean {
    const length = countDetailedBlockLength(block, catalog.value)
    // Say a block may have 500 characters and holds 520. An edit down to 510 passes although it is
    // still too long; one that stays at 520 or grows is refused.
    if (length <= detailedBlockMaxLength(block, catalog.value)) return false
    const before = blocks.value.find(({ id }) => id === block.id)
    // A new block has no earlier length to shrink from, so it must keep the limit from the start.
    if (!before) return true
    // A block that is too long but untouched doesn't stand in the way of changes to the others.
    const isEdited = before.content !== block.content || before.title !== block.title
    return isEdited && length >= countDetailedBlockLength(before, catalog.value)
  }

  function outgrowsPage(next: readonly DetailedSettingBlock[], texts?: SpokenTexts): boolean {
    const [before, after] = [textOf(blocks.value), textOf(next)]
    // A change that doesn't show in the text passes, even on a page that is over its limit.
    if (before === after) return false
    const pageLength = pageLengthOf(next, texts)
    // The page follows the same rule as a block: over the maximum, only a change that makes it
    // shorter is let through. The new length counts `texts`, the old one the spoken texts in the
    // profile.
    const isPageFull = pageLength > DETAILED_SETTINGS_PAGE_MAX && pageLength >= pageLengthOf(blocks.value)
    return isPageFull || (after.length > rp.roleSummaryMaxLength && after.length >= before.length)
  }

  /** False when a limit stands against it; the user has been told then. `texts` replace the spoken ones. */
  function commit(changed: readonly DetailedSettingBlock[], texts?: SpokenTexts): boolean {
    // Sorted before the checks, so the text that is measured is the text that gets stored.
    const next = sortDetailedBlocks(changed)
    // The limit of the single block is checked first, and the user is told of one reason only.
    const refusal = next.some(outgrowsItself) ? '设定已满' : outgrowsPage(next, texts) ? '详细设定已满' : ''
    if (refusal) {
      showCwGlobalToast(refusal)
      return false
    }
    blocks.value = next
    // List and text go into the profile in one patch, so neither is stored without the other.
    rp.patchProfile({ [DETAILED_BLOCKS_KEY]: next, role_summary: textOf(next) })
    return true
  }

  return {
    catalog,
    blocks,
    isReady,
    pageLength: computed(() => pageLengthOf(blocks.value)),
    pageLengthOf,
    commit,
    // An id that no block has changes nothing, yet the list still goes through `commit`.
    patchBlock: (id: string, patch: Partial<DetailedSettingBlock>): boolean =>
      commit(blocks.value.map((block) => (block.id === id ? { ...block, ...patch } : block))),
  }
}
