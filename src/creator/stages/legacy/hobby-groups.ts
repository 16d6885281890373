/*
 * Sorts the options of a form into the preset groups, gives each its icon and collects the rest in
 * a group of their own.
 */
import type { EditorOption } from '@/characters/data/editor-template'
import { HOBBY_PRESET_GROUPS } from '../../data/archive-presets'

export interface HobbyGroup {
  label: string
  items: (EditorOption & { icon: string })[]
}

/** The form's hobbies by kind; what belongs to none comes last. */
export function hobbyGroupsOf(options: readonly EditorOption[]): HobbyGroup[] {
  const rest = new Set(options)
  const groups = HOBBY_PRESET_GROUPS.map(({ label, items }) => ({
    label,
    items: items.flatMap(({ value, icon }) => {
      // A preset the form doesn't offer yields an empty list, which `flatMap` swallows.
      const option = options.find((each) => each.value === value)
      if (option) rest.delete(option)
      return option ? { ...option, icon } : []
    }),
  }))
  const others = [...rest].map((option) => ({ ...option, icon: 'ph-sparkle' }))
  // Groups without any item are left out, the last one included.
  return [...groups, { label: '更多爱好', items: others }].filter(({ items }) => items.length)
}
