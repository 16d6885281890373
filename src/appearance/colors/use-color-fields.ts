import { useAppearanceCommonColors, type ColorEnd } from './use-appearance-common-colors'

/** Binds colour fields to the one palette: what is picked goes to the field in focus. */
export function useColorFields(take: (id: string, end: ColorEnd, color: string) => void) {
  const { colors, focus, isFocused, selectFocus, toggleFocus, recordAndRefresh, removeAndRefresh } =
    useAppearanceCommonColors()

  function pick(color: string): void {
    const hex = recordAndRefresh(color)
    if (hex && focus.id !== null) take(focus.id, focus.end, hex)
  }

  /** For `v-bind` of a field with this id; `from` and `to` are its colours. */
  const fieldFor = (id: string, from: string, to = from) => {
    const isSelected = isFocused(id)
    return {
      from,
      to,
      selected: isSelected,
      selectedEnd: isSelected ? focus.end : ('from' as const),
      colors: colors.value,
      activeHex: isSelected ? (focus.end === 'to' ? to : from) : null,
      onSelect: (end: ColorEnd) => toggleFocus(id, end),
      onPick: pick,
      onRemove: removeAndRefresh,
    }
  }
  return { colors, fieldFor, selectFocus }
}
