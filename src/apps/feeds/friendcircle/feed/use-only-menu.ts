import { computed, shallowRef, type WritableComputedRef } from 'vue'

const open = shallowRef<{ owner: object; name: string } | null>(null)

/** The open menu of a post or comment by name, or null. Opening one closes that of every other. */
export function useOnlyMenu<Name extends string>(): WritableComputedRef<Name | null> {
  const owner = {}
  return computed({
    get: () => (open.value?.owner === owner ? (open.value.name as Name) : null),
    set(name) {
      if (name) open.value = { owner, name }
      else if (open.value?.owner === owner) open.value = null
    },
  })
}
