import { ref } from 'vue'
import { useCharactersRest } from '@/core/root/use-characters-rest'

/** What the people of a picture are called; whoever the opener didn't name is looked up. */
export function useCastNames(people: readonly string[], given: Readonly<Record<string, string>>) {
  const { getCharacter } = useCharactersRest()
  const known = Object.entries(given).map(([id, name]) => [id.trim(), name.trim()] as const)
  const names = ref(Object.fromEntries(known.filter(([id, name]) => id && name)))

  for (const id of people) {
    if (names.value[id]) continue
    getCharacter(id).then(
      ({ displayName }) => (names.value[id] = displayName),
      () => undefined, // the photos have a general heading then
    )
  }
  return names
}
