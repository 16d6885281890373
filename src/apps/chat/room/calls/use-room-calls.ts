/*
 * Takes a direct chat to its voice call page, or sends a message that asks the character to call.
 * Both ways do their waiting work inside `enter`, which holds the shared `isEntering` flag and
 * turns a thrown error into a toast. Opening a call first deals with a ringing or active one, then
 * goes through talk time, the precheck and the billing tip. The request needs only the precheck.
 */
import { ref, watch } from 'vue'
import { showBatteryInsufficientBanner } from '@/core/notices/global-action-banner'
import { useWechat } from '@/core/root/use-wechat'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { getBatteryAssets } from '@/store/data/battery-assets'
import { prefetchVoiceCallTips, showEntryBillingTipOnce } from '@/ui/chat/voice-call-tips'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { openIncomingVoiceCall, ringingCallForConversation } from '@/voice/data/incoming-ring'
import { reportVoiceCallStep } from '@/voice/data/call-telemetry'
import { getActiveVoiceCall } from '../../data/active-voice-call'
import { CHAT_APP_ID } from '../../data/chat-state'
import type { RoomFacts } from '../page/use-room-conversation'
import type { RoomComposer } from '../use-room-composer'
import { peerProps } from './peer-props'
import { useCallRecordings } from './use-call-recordings'
import { useVoiceSetup } from '@/ui/chat/use-voice-setup'

const TRY_LATER = '请稍后重试'
const CALL_REQUEST = '给我打语音'

/** Calling the character of a direct chat, and asking them to call. */
export function useRoomCalls(room: RoomFacts, composer: Pick<RoomComposer, 'closeComposerAccessory'>) {
  const { fetchVoiceCallClientTips, fetchVoiceCallEntryPrecheck } = useWechat()
  const { alert } = useDialog()
  const { navigate } = useShellNavigation()
  const promptVoiceSetup = useVoiceSetup()
  const { conversationId, directContext, isDirect, peerCharacterId } = room

  /** One entry at a time, from the tap to the call's page. */
  const isEntering = ref(false)
  // Runs at once as well, since the character may be known already when the room is set up.
  watch(peerCharacterId, (id) => id && isDirect.value && prefetchVoiceCallTips(fetchVoiceCallClientTips), {
    immediate: true,
  })

  async function hasTalkTime(): Promise<boolean> {
    const { asset } = await getBatteryAssets()
    // Either amount is enough: a balance of 0 with '60' seconds passes. A missing value becomes
    // NaN, which isn't above 0, so without an asset the answer is false.
    const hasSome = [asset?.availableCoinBalance, asset?.callDurationSeconds].some((left) => Number(left) > 0)
    if (!hasSome) showBatteryInsufficientBanner()
    return hasSome
  }

  /** Says what stands in the way. */
  async function mayCall(characterId: string): Promise<boolean> {
    const { ok, blockReason } = await fetchVoiceCallEntryPrecheck(characterId)
    if (ok) return true
    if (blockReason === 'voice_missing') await promptVoiceSetup(characterId)
    else showCwGlobalToast(blockReason ? '请使用口音一致的官方声音' : TRY_LATER)
    // This holds even after the voice setup was shown: the attempt ends, and the user has to tap
    // again.
    return false
  }

  async function enter(work: () => Promise<void>): Promise<void> {
    // Nothing is awaited between this test and the assignment, so two quick taps can't both get
    // through.
    if (isEntering.value) return
    isEntering.value = true
    try {
      await work()
    } catch {
      showCwGlobalToast(TRY_LATER)
    } finally {
      isEntering.value = false
    }
  }

  async function openVoiceCallFromRoom(): Promise<void> {
    // Tested here too, because the steps before `enter` would otherwise close the accessory or
    // show a message during a running entry.
    if (isEntering.value) return
    const conversationLocalId = conversationId.value
    const ringing = ringingCallForConversation(conversationLocalId)
    // A call ringing in this conversation goes first and is opened below; only without one does an
    // active call, wherever it is, block the tap.
    if (!ringing && getActiveVoiceCall()) return showCwGlobalToast('正在通话')
    composer.closeComposerAccessory()
    if (ringing) return openIncomingVoiceCall(ringing)
    const context = directContext.value
    if (!context || !conversationLocalId) return alert('语音通话暂只支持单聊')
    await enter(async () => {
      const characterId = context.peerCharacterId
      // The second check runs only if the first passes, so the user is told of one obstacle at a
      // time.
      if (!(await hasTalkTime()) || !(await mayCall(characterId))) return
      await showEntryBillingTipOnce(alert, fetchVoiceCallClientTips)
      // The user may have gone on while the answers were on their way, or have been called.
      if (conversationId.value !== conversationLocalId || room.isLeft.value || getActiveVoiceCall()) return
      const call = { conversationLocalId, peerCharacterId: characterId }
      reportVoiceCallStep('entry.plus_click', call)
      // The name and avatar are read only now, so details that arrived during the checks are
      // included.
      navigate(CHAT_APP_ID, 'VoiceCall', { ...call, ...peerProps(room) })
    })
  }

  return {
    isEntering,
    openVoiceCallFromRoom,
    openCallRecording: useCallRecordings(room),
    /** Has the room write the request; resolves to its text once it was sent. */
    async requestVoiceCallFromCharacter(send: (text: string) => Promise<boolean>): Promise<string | null> {
      // Stays null when another entry is running, the chat isn't direct, the precheck blocks, or
      // `send` resolves to false or throws. `enter` catches the error, so the caller gets null and
      // no rejection.
      let sent: string | null = null
      await enter(async () => {
        const context = directContext.value
        if (!context) return showCwGlobalToast('暂时只支持单聊')
        if ((await mayCall(context.peerCharacterId)) && (await send(CALL_REQUEST))) sent = CALL_REQUEST
      })
      return sent
    },
  }
}

export type RoomCalls = ReturnType<typeof useRoomCalls>
