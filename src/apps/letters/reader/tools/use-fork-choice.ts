/*
 * Lets the user pick one of a letter's reply options and sends the choice to the chat. A choice is
 * first picked, then confirmed once it was sent, and at last stands in the letter itself, whose
 * key outweighs the other two. Invites can't be answered here; only the label of their chosen
 * option is given.
 */
import { computed, ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import type { Letter } from '../../data/letter-records'
import type { Reading } from '../use-reading'

const isInvite = ({ legacyMessageKind, source }: Letter): boolean =>
  legacyMessageKind === 'relationship_change_invite' || source === 'relationship_invite'

/** The answers that a letter from a chat offers. */
export function useForkChoice(reading: Reading) {
  const { letter, isImmersive, errorText } = reading
  const { chooseHandwrittenLetterFork } = useWechat()
  const picked = ref('')
  /** In this visit; the letter says it only after it has been read again. */
  const confirmed = ref('')
  const status = ref<'editing' | 'submitting' | 'error'>('editing')
  reading.onReset(() => {
    picked.value = confirmed.value = ''
    status.value = 'editing'
  })

  const options = computed(() =>
    (letter.value?.replyOptions ?? []).map(({ key, label }) => ({ id: key, label })),
  )
  const chosen = computed(() => letter.value?.chosenOptionKey || confirmed.value)
  const canChoose = computed(() => {
    const shown = letter.value
    if (!shown || isInvite(shown) || chosen.value) return false
    // Both chat ids are needed to send the choice, so a letter without them offers none.
    return Boolean(shown.conversationLocalId && shown.wechatMessageId && shown.direction === 'npc_to_mask')
  })
  const inviteChoice = computed(() => {
    const shown = letter.value
    if (!shown || !isInvite(shown)) return ''
    return options.value.find(({ id }) => id === shown.chosenOptionKey)?.label ?? ''
  })

  function select(id: string): void {
    isImmersive.value = false
    picked.value = id
  }

  async function confirm(): Promise<void> {
    isImmersive.value = false
    const { letterPublicId, conversationLocalId, wechatMessageId } = letter.value ?? {}
    if (!letterPublicId || !conversationLocalId || !wechatMessageId) return
    // A second call while the first is still sending is dropped, so the choice isn't sent twice.
    if (!canChoose.value || !picked.value || status.value === 'submitting') return
    // Asked again after each wait, so that a late answer doesn't change the state of a letter
    // shown since.
    const isCurrent = reading.mark()
    // Copied before the wait, since select may change picked while the choice is being sent.
    const choice = picked.value
    // A failed refresh is swallowed, as it says nothing about whether the choice was sent.
    const readAgain = () => reading.actions.refreshLetter(letterPublicId, true).catch(() => undefined)
    status.value = 'submitting'
    try {
      await chooseHandwrittenLetterFork(conversationLocalId, wechatMessageId, choice)
    } catch {
      await readAgain()
      if (!isCurrent()) return
      // The choice may have arrived although its answer was lost.
      status.value = chosen.value ? 'editing' : 'error'
      if (!chosen.value) errorText.value = '没有送到，请再试一次'
      return
    }
    if (!isCurrent()) return
    confirmed.value = choice
    status.value = 'editing'
    // Not waited for: confirmed already marks the choice as made until the letter carries its key.
    void readAgain()
  }

  return {
    options,
    inviteChoice,
    hasPicker: computed(() => Boolean(letter.value && !isInvite(letter.value) && options.value.length)),
    canChoose,
    selected: computed(() => chosen.value || picked.value),
    status: computed(() => (chosen.value ? 'submitted' : status.value)),
    select,
    confirm,
  }
}
