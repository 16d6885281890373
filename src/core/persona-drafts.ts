import type { Ref } from 'vue'
import { useDraft } from './drafts'
import { useEffectiveMask } from './session/acting-identity'

/** As `useDraft`, for what is written in the name of the persona who acts: another one finds their own text. */
export function usePersonaDraft(text: Ref<string>, place: () => string): () => void {
  const { virtualAccountId } = useEffectiveMask()
  return useDraft(text, () => (virtualAccountId.value ? `${place()}@${virtualAccountId.value}` : ''))
}
