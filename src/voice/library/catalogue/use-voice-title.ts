/*
 * Follows a changing id and gives the title of its voice. It looks in the lists at hand first, and
 * loads the official and own lists only when the id is in none of them.
 */
import { readonly, ref, watch, type Ref } from 'vue'
import { voiceTitle } from './tts-voice'
import { useTtsVoices } from './use-tts-voices'

/** The name of the voice with this id, which may first have to be looked up. */
export function useVoiceTitle(voiceId: () => string | null | undefined): {
  title: Readonly<Ref<string>>
  pending: Readonly<Ref<boolean>>
} {
  const { officialVoices, myVoices, voices, loadOfficial, loadMy } = useTtsVoices()
  const title = ref('')
  const pending = ref(false)
  const idNow = () => voiceId()?.trim() ?? ''

  function knownTitle(id: string): string {
    const known = [officialVoices, myVoices, voices].flatMap((list) => list.value)
    const voice = known.find((each) => each.voiceId === id)
    // Never empty for a voice that is found, since an untitled one gets a substitute; an empty
    // title therefore means unknown.
    return voice ? voiceTitle(voice) : ''
  }

  watch(
    idNow,
    async (id) => {
      title.value = id && knownTitle(id)
      pending.value = id !== '' && !title.value
      if (!pending.value) return
      // One list that fails to load doesn't hide a title found in the other.
      await Promise.allSettled([loadOfficial(), loadMy()])
      // The id changed during the wait, and the run for the newer id sets both refs.
      if (idNow() !== id) return
      title.value = knownTitle(id)
      pending.value = false
    },
    { immediate: true },
  )

  return { title: readonly(title), pending: readonly(pending) }
}
