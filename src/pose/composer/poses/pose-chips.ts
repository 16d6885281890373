/*
 * Shows the pose cards that belong to the chosen chip. The cards are remembered per composer in
 * catalogue order, and each choice orders them afresh from that list, so an earlier reordering
 * leaves no trace. The choice itself lives in composer.poseChip, which lets the chip row be built
 * before there are any cards.
 */
import { glide } from '@/platform/display/reduced-motion'
import { POSE_CHIPS } from '@/pose/engine/actions/pose-chips'
import type { Composer } from '../composer'
import { createButton, createGroup, setActive } from '../elements'
import { ALL_POSES, orderPoses } from './pose-groups'

/** In the order in which the catalogue has them; the grid changes it. */
const cardsOf = new WeakMap<Composer, readonly HTMLElement[]>()

/**
 * A rebuilt library calls this again: the new cards replace the remembered ones, and the chosen
 * chip stays.
 */
export function fillPoseGrid(composer: Composer, cards: readonly HTMLElement[]): void {
  cardsOf.set(composer, cards)
  showPoseChip(composer, composer.poseChip)
}

export function showPoseChip(composer: Composer, chip: string): void {
  composer.poseChip = chip
  const cards = cardsOf.get(composer) ?? []
  // Cards already in the grid are moved by the append, not doubled.
  composer
    .find('.pose-grid')
    ?.append(...orderPoses(cards, chip, ({ dataset }) => dataset.interactionId ?? ''))
  for (const card of cards) card.hidden = chip !== ALL_POSES && card.dataset.chip !== chip
  for (const button of composer.findAll('.pose-chip')) {
    setActive(button, button.dataset.chip === chip, 'aria-selected')
  }
}

export function createPoseChips(composer: Composer): HTMLElement {
  const row = createGroup('pose-chips', '姿势分类', 'tablist')
  for (const chip of [ALL_POSES, ...POSE_CHIPS]) {
    const button = createButton({ className: 'pose-chip', text: chip, role: 'tab', data: { chip } }, () => {
      showPoseChip(composer, chip)
      composer.find('#action-interaction-options')?.scrollTo(0, 0)
      // Aims to centre the tapped chip. At offset 300 and 60 wide, in a row 360 wide, it scrolls
      // to 300 - 150 = 150; a negative result ends at the row's start.
      const left = button.offsetLeft - (row.clientWidth - button.offsetWidth) / 2
      row.scrollTo({ left, behavior: glide() })
    })
    setActive(button, chip === composer.poseChip, 'aria-selected')
    row.append(button)
  }
  return row
}
