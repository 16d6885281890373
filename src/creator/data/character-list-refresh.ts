import { readonly, ref } from 'vue'

const counter = ref(0)

/** Lists of the user's characters load again whenever it rises. */
export const characterListRefreshCounter = readonly(counter)

export function bumpCharacterListRefresh(): void {
  counter.value += 1
}
