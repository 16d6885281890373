/*
 * Writes short-lived room effects into the store: a hanging picture, an avatar override, and who
 * is typing. Each command builds new objects instead of changing the stored ones. Typing entries
 * carry their own expiry, and a stop command can take them out sooner.
 */
import { trimmedText } from '@/platform/read-values'
import type { RunChatCommand } from './command-context'

const TYPING_MS = 10_000
const HANG_MS = { least: 400, default: 1000, most: 2500 }

export const chatFx: RunChatCommand = ({ store }, payload, commandId) => {
  const conversationLocalId = trimmedText(payload.conversationLocalId)
  const assetUrl = trimmedText(payload.assetUrl)
  const avatarUrl = trimmedText(payload.avatarUrl)
  if (!conversationLocalId || (!assetUrl && !avatarUrl)) return
  // Without a command id, the conversation and the current time make up the play id.
  const playId = commandId?.trim() || `chat_fx:${conversationLocalId}:${Date.now()}`
  const hangMs = hangTime(payload.hangMs)
  const { selfAvatarOverrideByConv } = store.getState()
  // A field whose url is empty is left out of the update, so an avatar alone doesn't clear a
  // hanging picture.
  store.update({
    ...(avatarUrl && {
      selfAvatarOverrideByConv: { ...selfAvatarOverrideByConv, [conversationLocalId]: avatarUrl },
    }),
    ...(assetUrl && { hangFx: { playId, conversationLocalId, assetUrl, hangMs } }),
  })
}

/**
 * Accepts numbers and numeric text: '250' is raised to 400, 3000 is cut to 2500, and text without
 * a number gives 1000.
 */
function hangTime(value: unknown): number {
  const ms = typeof value === 'number' ? value : parseFloat(trimmedText(value))
  return Number.isFinite(ms) ? Math.min(HANG_MS.most, Math.max(HANG_MS.least, ms)) : HANG_MS.default
}

export const startThinking: RunChatCommand = ({ store }, payload) => {
  const conversation = trimmedText(payload.conversationLocalId)
  const ticketId = trimmedText(payload.ticketId)
  const characters: unknown[] = Array.isArray(payload.npcCharacterIds) ? payload.npcCharacterIds : []
  const npcCharacterIds = characters.map((id) => String(id ?? '').trim()).filter(Boolean)
  if (!conversation || !ticketId || !npcCharacterIds.length) return
  const now = Date.now()
  const began = Date.parse(trimmedText(payload.occurredAt))
  // Counts from when the thinking began: a command that is 4 seconds old leaves 6 seconds. An
  // unreadable time parses to NaN, fails the comparison and falls back to now, as does a time in
  // the future.
  const expiresAt = (began <= now ? began : now) + TYPING_MS
  // A command that arrives 10 seconds late or more has nothing left to show.
  if (expiresAt <= now) return
  const { typing } = store.getState()
  // A repeated ticket replaces its own entry and leaves the others alone.
  const tickets = { ...typing[conversation], [ticketId]: { npcCharacterIds, expiresAt } }
  store.update({ typing: { ...typing, [conversation]: tickets } })
}

export const stopThinking: RunChatCommand = ({ store }, payload) => {
  const conversation = trimmedText(payload.conversationLocalId)
  const ticketId = trimmedText(payload.ticketId)
  const { [conversation]: tickets = {}, ...typing } = store.getState().typing
  // An unknown ticket causes no store update.
  if (!Object.hasOwn(tickets, ticketId)) return
  const { [ticketId]: _stopped, ...left } = tickets
  // `typing` already lacks this conversation, so it is put back only if other tickets remain.
  store.update({ typing: Object.keys(left).length ? { ...typing, [conversation]: left } : typing })
}
