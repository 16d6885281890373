/*
 * Keeps the one incoming call that rings and takes it from the first message to its acceptance,
 * rejection or loss. A valid ring claims the active-call slot shared with the chat, then starts
 * the sound and a poll of the server. The call begins on the banner and may move to the page;
 * accepting it ends sound and poll but keeps the call and its slot. clearRingingCall is the common
 * way out for rejected, missed and abandoned calls. Without a status source the poll asks nothing
 * and a rejection stays local.
 */
import { readonly, shallowRef } from 'vue'
import {
  clearActiveVoiceCall,
  getActiveVoiceCall,
  setActiveVoiceCall,
} from '@/apps/chat/data/active-voice-call'
import { forgetOnUserChange } from '@/core/session/access'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { startRingback, stopRingback } from './ringback'

/** A character who calls. */
export interface IncomingVoiceCall {
  conversationLocalId: string
  peerCharacterId: string
  voiceCallId: string
  peerDisplayName?: string
  peerAvatarUrl?: string
}

/**
 * A missing name or avatar is held here as an empty string, which later news of the same call may
 * fill.
 */
export interface RingingCall extends Required<IncomingVoiceCall> {
  /** Who shows it: the banner above everything, or the call page. */
  surface: 'banner' | 'page'
  accepted: boolean
}

interface IncomingCallStatusSource {
  fetchIncomingStatus: (voiceCallId: string) => Promise<{ ringing: boolean }>
  endRejected: (call: { conversationLocalId: string; voiceCallId: string }) => Promise<unknown>
}

const POLL_MS = 2000

/**
 * A shallow ref reports only a new object, so each change replaces the whole call instead of
 * setting a field.
 */
const ringing = shallowRef<RingingCall | null>(null)
let statusSource: IncomingCallStatusSource | null = null
let onDismissed: ((voiceCallId: string) => void) | null = null
let poll: ReturnType<typeof setInterval> | undefined

export function setIncomingCallStatusSource(source: IncomingCallStatusSource): void {
  statusSource = source
}

/** Told the call id when a call that the page shows stops ringing unanswered. */
export function setIncomingCallDismissHandler(handler: ((voiceCallId: string) => void) | null): void {
  onDismissed = handler
}

export function useIncomingVoiceCall() {
  return { ringing: readonly(ringing) }
}

export function getRingingCall(): RingingCall | null {
  return ringing.value
}

export function isRingingCall(voiceCallId: string): boolean {
  // An accepted call no longer counts as ringing, which keeps a late status answer from dismissing
  // it.
  return ringing.value?.voiceCallId === voiceCallId.trim() && !ringing.value.accepted
}

export function ringingCallForConversation(conversationLocalId: string): RingingCall | null {
  const call = ringing.value
  return call && !call.accepted && call.conversationLocalId === conversationLocalId ? call : null
}

export function normalizeIncomingVoiceCall(value: unknown): IncomingVoiceCall | null {
  const raw = (value ?? {}) as Record<string, unknown>
  const read = (key: keyof IncomingVoiceCall) => (typeof raw[key] === 'string' ? raw[key].trim() : '')
  const call = {
    conversationLocalId: read('conversationLocalId'),
    peerCharacterId: read('peerCharacterId'),
    voiceCallId: read('voiceCallId'),
  }
  // All three ids are required after trimming; a blank name or avatar is merely left out.
  if (!call.conversationLocalId || !call.peerCharacterId || !call.voiceCallId) return null
  const peerDisplayName = read('peerDisplayName')
  const peerAvatarUrl = read('peerAvatarUrl')
  return { ...call, ...(peerDisplayName && { peerDisplayName }), ...(peerAvatarUrl && { peerAvatarUrl }) }
}

export function setRingingCall(value: unknown): boolean {
  const call = normalizeIncomingVoiceCall(value)
  if (!call) return false
  const current = ringing.value
  const { peerDisplayName = '', peerAvatarUrl = '' } = call
  // A repeated message keeps the surface and the accepted flag, fills only empty texts, and starts
  // neither the sound nor the poll again.
  if (current?.voiceCallId === call.voiceCallId) {
    ringing.value = {
      ...current,
      peerDisplayName: current.peerDisplayName || peerDisplayName,
      peerAvatarUrl: current.peerAvatarUrl || peerAvatarUrl,
    }
    return true
  }
  // Claimed before anything else changes, so a refused call leaves no trace.
  if (!claimVoiceCallSlot(call)) return false
  ringing.value = { ...call, peerDisplayName, peerAvatarUrl, surface: 'banner', accepted: false }
  startRingback()
  startRingPolling(call.voiceCallId)
  return true
}

/** One call at a time: another active one is never pushed aside. */
export function claimVoiceCallSlot(call: IncomingVoiceCall): boolean {
  const active = getActiveVoiceCall()
  // The same call may claim its slot again only until a session is attached to it.
  if (active) return active.voiceCallId === call.voiceCallId && !active.session
  const { voiceCallId, conversationLocalId, peerCharacterId } = call
  setActiveVoiceCall({
    voiceCallId,
    conversationLocalId,
    peerCharacterId,
    session: null,
    onForceHangUp: () => dismissMissed(voiceCallId),
  })
  return true
}

function releaseVoiceCallSlot(voiceCallId: string): void {
  const active = getActiveVoiceCall()
  // An entry that has a session, or that belongs to another call, is left in place.
  if (active?.voiceCallId === voiceCallId && !active.session) clearActiveVoiceCall(voiceCallId)
}

export function startRingPolling(voiceCallId: string): void {
  clearInterval(poll)
  const check = async () => {
    if (!statusSource || !isRingingCall(voiceCallId)) return
    // A failed request becomes null and ends nothing; the next poll asks again.
    const status = await statusSource.fetchIncomingStatus(voiceCallId).catch(() => null)
    if (status && status.ringing !== true) dismissMissed(voiceCallId)
  }
  void check()
  poll = setInterval(check, POLL_MS)
}

function dismissMissed(voiceCallId: string): void {
  // Checked again because the status answer arrives later, when the call may have been accepted or
  // replaced.
  if (!isRingingCall(voiceCallId)) return
  // Read before clearing, which sets the ref to null.
  const onPage = ringing.value?.surface === 'page'
  clearRingingCall(voiceCallId)
  if (onPage) onDismissed?.(voiceCallId)
}

function stopRinging(): void {
  stopRingback()
  clearInterval(poll)
}

export function clearRingingCall(voiceCallId = ''): void {
  const id = voiceCallId.trim()
  const call = ringing.value
  // While "a" rings, clearing "b" does nothing and clearing without an id ends "a". When nothing
  // rings, an id is needed, and its slot is still released if it has no session.
  if (call ? id && call.voiceCallId !== id : !id) return
  stopRinging()
  ringing.value = null
  releaseVoiceCallSlot(call?.voiceCallId ?? id)
}

// Passes no id, so whichever call is held ends with the user's session, an accepted one included.
forgetOnUserChange(() => clearRingingCall())

export function rejectRingingCall(): void {
  const call = ringing.value
  if (!call || call.accepted) return
  // The phone falls silent and the slot is free before the server hears of it, and a failed
  // request doesn't bring the call back.
  clearRingingCall(call.voiceCallId)
  const { conversationLocalId, voiceCallId } = call
  statusSource?.endRejected({ conversationLocalId, voiceCallId }).catch(() => undefined)
}

export function markRingingCallOnPage(voiceCallId: string): void {
  if (ringing.value?.voiceCallId === voiceCallId.trim()) ringing.value = { ...ringing.value, surface: 'page' }
}

export function markRingingCallAccepted(voiceCallId: string): void {
  if (ringing.value?.voiceCallId !== voiceCallId.trim()) return
  // The slot is not released here, so other calls are still refused after acceptance.
  stopRinging()
  ringing.value = { ...ringing.value, surface: 'page', accepted: true }
}

export function handleIncomingRing(payload: unknown): void {
  setRingingCall(payload)
}

const isPageOnTop = (voiceCallId: string): boolean => {
  const top = chatPageStack.value.at(-1)
  // Only the topmost page counts; the same call's page further down the stack does not.
  return top?.pageName === 'VoiceCall' && top.props?.voiceCallId === voiceCallId
}

const isOtherCallActive = (voiceCallId: string): boolean => {
  const active = getActiveVoiceCall()
  return Boolean(active && active.voiceCallId !== voiceCallId)
}

function openPage(call: RingingCall, accepted: boolean): void {
  const { conversationLocalId, peerCharacterId, voiceCallId, peerDisplayName, peerAvatarUrl } = call
  useShellNavigation().navigate('rerazozivuriv', 'VoiceCall', {
    conversationLocalId,
    peerCharacterId,
    voiceCallId,
    incoming: true,
    ...(accepted && { incomingAccepted: true }),
    ...(peerDisplayName && { peerDisplayName }),
    ...(peerAvatarUrl && { peerAvatarUrl }),
  })
}

/** From a tapped notification. */
export function openIncomingVoiceCall(payload: unknown): void {
  const call = normalizeIncomingVoiceCall(payload)
  if (!call || isOtherCallActive(call.voiceCallId) || isPageOnTop(call.voiceCallId)) return
  // If the call already rings on the banner, this only fills in its texts and moves it to the
  // page.
  if (setRingingCall(call)) openRingingCallPage()
}

export function openRingingCallPage(): void {
  const call = ringing.value
  if (!call || call.accepted || isOtherCallActive(call.voiceCallId) || isPageOnTop(call.voiceCallId)) return
  markRingingCallOnPage(call.voiceCallId)
  openPage(call, false)
}

export function acceptRingingCall(): void {
  const call = ringing.value
  if (!call || call.accepted || isOtherCallActive(call.voiceCallId)) return
  const onTop = isPageOnTop(call.voiceCallId)
  markRingingCallAccepted(call.voiceCallId)
  // A page that is already on top is not opened twice; only the accepted flag changes. The local
  // call is the object from before acceptance, so the flag is passed separately.
  if (!onTop) openPage(call, true)
}
