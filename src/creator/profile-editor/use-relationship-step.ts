/*
 * Carries a changed relationship or bond setting of an existing character from the decision to its
 * delivery. The caller awaits decide first and hands the change it returns to invite or
 * switchBond; both go through send, which finds the direct chat and deals with failures in one
 * place. isInviting and progress are shared state: decide turns them on once the user has
 * confirmed. A failed invitation is hidden again, while an arrived one leaves isInviting true
 * until the returned hideInviting is called.
 */
import { ref } from 'vue'
import { bondModeTexts, cultivationTypeFor, isBondModeEnabled } from '@/characters/life/data/bond-mode'
import type { SignalAck } from '@/core/gateway/signal-types'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { textOf, trimmedText } from '@/platform/read-values'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { useCompletionProgress } from '../stages/details/completion/completion-progress'
import {
  decideRelationshipChange,
  relationshipErrorText,
  type RelationshipChange,
} from './relationship-change'
import type { EditedCharacter } from './use-edited-character'

const LOOKS_FOR_INVITATION = 2

/** Another relationship is the character's decision too: it gets a letter in the chat. */
export function useRelationshipStep(edited: EditedCharacter) {
  const { rp, bond, character, savedProfile } = edited
  const { virtualAccountId } = useEffectiveMask()
  const wechat = useWechat()
  const { openWechatChatAboveList } = useShellNavigation()
  const { alert, confirm } = useDialog()
  const isTopPage = useIsTopPage()
  const isInviting = ref(false)
  const { progress, start, stop, finish } = useCompletionProgress()

  function showInviting(): void {
    isInviting.value = true
    start()
  }
  function hideInviting(): void {
    isInviting.value = false
    stop()
  }

  /** Null without a change; false when the user has to decide anew, and nothing is saved. */
  async function decide(): Promise<RelationshipChange | null | false> {
    // Compares the stored state with the draft. The answer is either one of a few words, which end
    // the step here, or a change object to be sent.
    const decision = decideRelationshipChange({
      savedRelationship: trimmedText(savedProfile.value.relationship),
      savedBond: isBondModeEnabled(character.value?.cultivationType),
      draftRelationship: rp.text('relationship'),
      draftBond: bond.enabled,
    })
    if (decision === 'none') return null
    if (decision === 'empty') await alert('请先填写关系')
    else if (decision === 'custom-bond') showCwGlobalToast(bondModeTexts.toastCustomBlocked)
    if (typeof decision === 'string') return false
    // A change of this kind is sent without asking, so the inviting state isn't shown for it.
    if (decision.kind === 'bond') return decision
    const isSure = await confirm({
      title: '关系变化邀请',
      message: '向角色发起关系变化邀请，对方同意后，你们的关系会发生变化',
      messageAlign: 'left',
      confirmText: '发送',
      cancelText: '取消',
    })
    if (!isSure) return false
    // From here the caller has to go on to invite or call hideInviting, or else isInviting stays
    // true.
    showInviting()
    return decision
  }

  /** Null when it didn't get there: the user has been told, and everything is shown as it is stored. */
  async function send(
    { savedBond, savedRelationship }: RelationshipChange,
    submit: (subject: { conversationLocalId: string; npcCharacterId: string }) => Promise<SignalAck>,
  ): Promise<{ conversationLocalId: string; messageId: string } | null> {
    const { id: npcCharacterId, virtualAccountId: theirs } = character.value!
    const mine = virtualAccountId.value
    // Stands when either account id is missing: the try block is then passed without an error, and
    // the user reads this text. A thrown error replaces it.
    let problem = '先加好友'
    try {
      if (mine && theirs) {
        const conversationLocalId = await wechat.resolveDirectChatWithFriend(mine, theirs)
        const { messageId } = await submit({ conversationLocalId, npcCharacterId })
        return { conversationLocalId, messageId: textOf(messageId) }
      }
    } catch (error) {
      problem = relationshipErrorText(error)
    }
    bond.applySaved(savedBond, savedRelationship)
    // Hidden before the alert, which waits for the user; the progress would otherwise go on behind
    // the dialog.
    hideInviting()
    await alert(problem)
    return null
  }

  async function hasArrived(conversationLocalId: string, messageId: string): Promise<boolean> {
    // An empty message id can't be recognised in the chat, so it ends the search before the first
    // look. With an id there are at most two loads; a failed one counts as a look too, and the
    // messages already held are still searched.
    for (let look = 0; messageId && look < LOOKS_FOR_INVITATION; look += 1) {
      await wechat.loadMessages(conversationLocalId).catch(() => undefined)
      if (wechat.messagesFor(conversationLocalId).some(({ id }) => id === messageId)) return true
    }
    return false
  }

  /** True when the letter is in the chat, to which the user is taken. */
  async function invite(change: RelationshipChange, onArrived: () => void): Promise<boolean> {
    const { savedBond, savedRelationship, draftRelationship: relationship, draftBond: bondEnabled } = change
    const sent = await send(change, (subject) =>
      wechat.submitRelationshipChangeInvite({ ...subject, relationship, bondEnabled }),
    )
    if (!sent) return false
    // Until the character has answered, everything stays as it was.
    bond.applySaved(savedBond, savedRelationship)
    // False from here doesn't mean that nothing was sent: the invitation is out, but onArrived
    // isn't called and no chat is opened.
    if (!(await hasArrived(sent.conversationLocalId, sent.messageId))) {
      hideInviting()
      await alert('邀请已经发出，请到和对方的聊天里看')
      return false
    }
    onArrived()
    await finish()
    // The user may have left the page during the awaits above, and then isn't pulled into the
    // chat.
    if (isTopPage.value) openWechatChatAboveList(sent.conversationLocalId)
    return true
  }

  async function switchBond(change: RelationshipChange): Promise<boolean> {
    const { draftBond: bondEnabled, savedRelationship } = change
    const sent = await send(change, (subject) =>
      wechat.submitRelationshipBondSwitch({ ...subject, bondEnabled }),
    )
    if (!sent) return false
    // Only the bond is taken over as saved; a relationship in the draft falls back to the stored
    // one.
    bond.applySaved(bondEnabled, savedRelationship)
    // The next decide reads the saved bond from cultivationType, so it has to follow the switch or
    // the same change would be found again.
    character.value = { ...character.value!, cultivationType: cultivationTypeFor(bondEnabled) }
    return true
  }

  return { isInviting, progress, decide, hideInviting, invite, switchBond }
}
