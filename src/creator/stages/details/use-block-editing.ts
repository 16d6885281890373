/*
 * Works on the block whose id is in `openId`: it derives what the editor shows, passes on typed
 * text and titles, removes the block, and asks on closing whether its headings should split it.
 * Changes to the list go through `commit` or `patchBlock`, so the limits hold here too. Removing
 * and closing may wait for the user's answer, and afterwards they check that the component and the
 * open block are still the same. An empty `openId` closes the editor.
 */
import { computed, onBeforeUnmount, type Ref } from 'vue'
import { DETAILED_SETTINGS_PAGE_MAX } from '@/characters/data/profile-limits'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import {
  detailedBlockDisplayTitle,
  detailedBlockInputLimit,
  detailedBlockMaxLength,
  detailedBlockPlaceholder,
  detailedBlockTitleMaxLength,
  isDetailedBlockRemovable,
  isDetailedBlockTitleEditable,
} from '../../data/detailed-block-view'
import type { DetailedSettingBlock } from '../../data/detailed-blocks'
import { hasSplitCandidates } from '../../data/heading-sections'
import {
  isSplitDecided,
  markBlockKeep,
  splitDecisionForProfile,
  splitDetailedBlockByHeadings,
  type SpeakingField,
} from '../../data/heading-split'
import { DETAILED_SPLIT_KEY } from '../../data/writer-fields'
import type { CreateFlowState } from '../../flow/create-flow-state'
import { speakingFieldOf } from './detail-cards'
import { DETAIL_DIALOG } from './detail-dialog'
import type { DetailedBlocks } from './use-detailed-blocks'
import type { useSplitDecisionPrompt } from './use-split-decision-prompt'

interface Parts {
  rp: CreateFlowState
  detailed: DetailedBlocks
  /** '' while no block is open. */
  openId: Ref<string>
  prompt: ReturnType<typeof useSplitDecisionPrompt>
}

/** What a user does to the block that is open. */
export function useBlockEditing({ rp, detailed, openId, prompt }: Parts) {
  const { blocks, catalog, commit, patchBlock } = detailed
  const { confirmDanger } = useDialog()
  let isGone = false
  onBeforeUnmount(() => (isGone = true))

  const block = computed(() => blocks.value.find(({ id }) => id === openId.value))
  const editor = computed(() => {
    if (!block.value) return null
    // The spoken texts take from the same page as the blocks: 30 characters of catchphrase and 70
    // of expression style leave the page's maximum less 100. The summary's own limit may be
    // tighter, and the room never goes below zero.
    const spoken = rp.text('catchphrase').length + rp.text('expression_style').length
    const room = Math.max(0, Math.min(DETAILED_SETTINGS_PAGE_MAX - spoken, rp.roleSummaryMaxLength))
    return {
      block: block.value,
      displayTitle: detailedBlockDisplayTitle(block.value, catalog.value),
      placeholder: detailedBlockPlaceholder(block.value, catalog.value, rp.pronoun),
      removable: isDetailedBlockRemovable(block.value, catalog.value),
      titleEditable: isDetailedBlockTitleEditable(block.value, catalog.value),
      titleMaxLength: detailedBlockTitleMaxLength(block.value, catalog.value),
      contentLimit: detailedBlockMaxLength(block.value, catalog.value),
      contentMaxLength: detailedBlockInputLimit(blocks.value, openId.value, catalog.value, room),
    }
  })

  async function remove(): Promise<void> {
    const shown = editor.value
    if (!shown?.removable) return
    const { id, content } = shown.block
    // A block without text is removed without a question, as nothing is lost with it.
    const isSure =
      !content.trim() ||
      (await confirmDanger({
        title: '删除这条设定？',
        message: `“${shown.displayTitle}”的内容会一并删除`,
        confirmText: '删除',
        ...DETAIL_DIALOG,
      }))
    if (!isSure || isGone) return
    // Another block may have been opened during the question; that one stays open. The list below
    // is also read afresh, so edits made meanwhile survive.
    if (openId.value === id) openId.value = ''
    commit(blocks.value.filter((each) => each.id !== id))
  }

  /** True when the question is settled and the editor may close. */
  async function settleSplit(source: DetailedSettingBlock): Promise<boolean> {
    // Closing goes ahead without a question when the answer is known already or the text has no
    // headings to split at.
    if (isSplitDecided(source, rp.profile) || !hasSplitCandidates(source.content)) return true
    const { id } = source
    const hint = (speakingFieldOf(rp)?.key ?? '') as SpeakingField
    const split = splitDetailedBlockByHeadings(blocks.value, id, catalog.value, rp.profile, hint)
    if (split.tooLong) {
      showCwGlobalToast('这段太长，已按原样保存')
      return true
    }
    const answer = await prompt.choose()
    // Besides a cancel, this catches an unmount or a change of the open block during the wait.
    // Nothing has been written up to here.
    if (answer === 'cancel' || isGone || openId.value !== id) return false
    if (answer === 'keep') {
      if (!commit(markBlockKeep(blocks.value, id))) return false
    } else {
      // Remembers the old values of just the keys the split writes, so they can be put back if
      // `commit` refuses. The fields have to go first, because `commit` counts the spoken texts as
      // they stand in the profile.
      const before = Object.fromEntries(Object.keys(split.fields).map((key) => [key, rp.profile[key]]))
      rp.patchProfile(split.fields)
      if (!commit(split.blocks)) {
        rp.patchProfile(before)
        return false
      }
    }
    // Stored only after the blocks were accepted; a refused change leaves the question open for
    // the next closing.
    const decision = splitDecisionForProfile(source, answer)
    if (decision) rp.setField(DETAILED_SPLIT_KEY, decision)
    return true
  }

  async function close(): Promise<void> {
    const closing = block.value
    if (!closing || (await settleSplit(closing))) openId.value = ''
  }

  return {
    editor,
    remove,
    close,
    setContent: (content: string): void => void patchBlock(openId.value, { content }),
    // A closing bracket is dropped from titles: `a】b` is stored as `ab`. Titles the catalog fixes
    // are left alone.
    setTitle(title: string): void {
      if (editor.value?.titleEditable) patchBlock(openId.value, { title: title.replaceAll('】', '') })
    },
  }
}
