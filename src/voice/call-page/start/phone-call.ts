/*
 * Brings up a call that the phone itself holds. The call's details are read once, when the path is
 * built, and serve both `prepare` and `open`. `prepare` waits out the ring, subscribes to the
 * phone's events and then begins the call, so that `talk.hearPhone` already listens when the phone
 * starts. `open` connects the sound before it marks the call connected.
 */
import {
  beginNativeOwnedVoiceCall,
  hangUpNativeVoiceCall,
  listenNativeVoiceCall,
  markNativeVoiceCallConnected,
} from '../../call/bridge/native-owned-call'
import { connectNativeOwnedVoiceMedia } from '../../call/bridge/voice-connection'
import { settleWithin } from '@/platform/within'
import type { CallParts } from '../call-parts'
import { letItRing, type MediaPath } from './media-path'
import type { StartRun } from './start-run'

const WAIT_MS = 1500

/** The phone holds the whole call; the page only shows it. */
export function bringUpPhoneCall(call: CallParts, run: StartRun): MediaPath {
  const { state, chat, peer, talk, ending } = call
  const { sampleRate, callOwnerToken, voiceCallId, ttsVoiceId, peerName: displayName } = state
  const media = { sampleRate, callOwnerToken, voiceCallId, ttsVoiceId, displayName }

  return {
    async prepare() {
      talk.publishActiveCall()
      await letItRing(call, run)
      const handle = await listenNativeVoiceCall((event, data) => {
        // The listener may outlive its call. The id kept from the start lets it drop events once
        // `state` belongs to another.
        if (state.voiceCallId === voiceCallId) talk.hearPhone(event, data)
      })
      // `ending` does not know this handle yet, so nobody else could remove it.
      if (!run.isCurrent()) {
        await settleWithin(handle.remove(), WAIT_MS)
        run.check()
      }
      ending.listenerHandle = handle
      await beginNativeOwnedVoiceCall({
        ...media,
        conversationLocalId: state.conversationLocalId,
        envelopeBase: chat.voiceCallEnvelopeBase(),
        dmContext: { ...peer.context() },
        micMuted: !state.micOn,
      })
      run.check()
    },
    async open({ durationDeadlineAt, fromMs }) {
      await connectNativeOwnedVoiceMedia(media)
      run.check()
      await markNativeVoiceCallConnected(durationDeadlineAt, state.specialOpeningEnabled, fromMs)
      state.openingHoldActive = state.specialOpeningEnabled
    },
    async abandon() {
      await settleWithin(hangUpNativeVoiceCall('cancelled', 'bootstrap_aborted'), WAIT_MS)
    },
  }
}
