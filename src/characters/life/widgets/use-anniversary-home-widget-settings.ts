/*
 * Turns the generic widget settings into those of the anniversary widget: a peer, a list of cards
 * and start date overrides. Reading goes through computed views of `settings`, and each setter
 * hands `save` a partial change that the builder turns into a patch. The card methods compute a
 * whole new list from the current one and send it through `setCards`.
 */
import { computed } from 'vue'
import type { AnniversaryCard } from '../data/anniversary-card'
import { buildAnniversaryExtrasPatch, readAnniversaryWidgetSettings } from '../data/widget-settings'
import { useWidgetSettings } from './use-widget-settings'

/** With whom the home screen's anniversary widget counts the days, since when, and on what. */
export function useAnniversaryHomeWidgetSettings() {
  // `settings` and `save` are taken out here, so callers get the narrower views and setters below
  // instead.
  const { settings, save, ...widget } = useWidgetSettings({
    read: readAnniversaryWidgetSettings,
    build: buildAnniversaryExtrasPatch,
    fileName: 'anniversary-home-background',
  })
  const cards = computed(() => settings.value.cards)
  const setCards = (next: AnniversaryCard[]) => save(() => ({ cards: next }))

  function upsertCard(card: AnniversaryCard): Promise<void> {
    const isKnown = cards.value.some(({ id }) => id === card.id)
    // With cards a and b, a changed b gives [a, b] in the same order, while an unknown c is
    // appended: [a, b, c].
    return setCards(
      isKnown ? cards.value.map((each) => (each.id === card.id ? card : each)) : [...cards.value, card],
    )
  }

  return {
    ...widget,
    peerCharacterId: computed(() => settings.value.peerCharacterId),
    peerSelectionDisabled: computed(() => settings.value.peerSelectionDisabled),
    cards,
    startDateOverrides: computed(() => settings.value.startDateOverrides),
    // Without the second argument `disabled` is false, so choosing a peer also switches the
    // selection back on.
    setPeerCharacterId: (peerCharacterId: string | null, { disabled = false } = {}) =>
      save(() => ({ peerCharacterId, peerSelectionDisabled: disabled })),
    setCards,
    upsertCard,
    toggleCard: (cardId: string, enabled: boolean) =>
      setCards(cards.value.map((card) => (card.id === cardId ? { ...card, enabled } : card))),
    // A card stays unless both its id matches and its source is `user`; the id of any other card
    // leaves the list as it was.
    deleteUserCard: (cardId: string) =>
      setCards(cards.value.filter(({ id, source }) => id !== cardId || source !== 'user')),
    setStartDateOverride: (peerCharacterId: string, friendshipId: string, date: string, used: number) =>
      save(() => ({
        startDateOverride: { peerCharacterId, friendshipId, date, used, updatedAt: new Date().toISOString() },
      })),
  }
}

export type AnniversaryHomeWidgetSettings = ReturnType<typeof useAnniversaryHomeWidgetSettings>
