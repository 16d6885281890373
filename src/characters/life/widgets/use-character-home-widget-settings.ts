/*
 * Adds the chosen character to the shared background settings of a widget. The selection is read
 * from the same computed `settings` as the background and saved through the same `save`, so it
 * waits for the server's answer before it shows.
 */
import { computed } from 'vue'
import { buildCharacterCardExtrasPatch, readCharacterCardWidgetSettings } from '../data/widget-settings'
import { useWidgetSettings } from './use-widget-settings'

/** Whom the home screen's character widget shows, and on what. */
export function useCharacterHomeWidgetSettings() {
  const { settings, save, ...widget } = useWidgetSettings({
    read: readCharacterCardWidgetSettings,
    build: buildCharacterCardExtrasPatch,
    fileName: 'character-home-background',
  })
  return {
    ...widget,
    selectedCharacterId: computed(() => settings.value.selectedCharacterId),
    setSelectedCharacterId: (selectedCharacterId: string | null) => save(() => ({ selectedCharacterId })),
  }
}

export type CharacterHomeWidgetSettings = ReturnType<typeof useCharacterHomeWidgetSettings>
