/*
 * Calls the chat server for stickers and packs and turns its answers into typed records. Paths go
 * through `send`, which puts the chat path before them. Apart from the official list, the calls
 * also pass through `request`, which turns a refusal into an error with the server's words and the
 * HTTP status. Lists drop entries that cannot be read, while a write that should give back a
 * record throws when that record is unreadable. The two own lists are empty without an access
 * token, and no request is made for them.
 */
import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiAnswer, type ApiCall } from '@/platform/call-api'
import { trimmedText, type Dictionary } from '@/platform/read-values'
import { CHAT_PATH } from '../../data/api/chat-http'
import { stickerPackLimitText } from './sticker-limits'
import {
  eachOf,
  normalizeSticker,
  normalizeStickerPack,
  type NewStickerInput,
  type Sticker,
  type StickerPack,
  type StickerPackInput,
} from './sticker-records'

export async function fetchOfficialStickers(): Promise<{ packs: StickerPack[]; stickers: Sticker[] }> {
  const { ok, status, fields } = await send('GET', 'sticker-packs')
  // Throws a fixed code instead of the server's words: a 500 becomes `sticker_packs_http_500`.
  if (!ok) throw new Error(`sticker_packs_http_${status}`)
  const { packs, items, standaloneStickers } = fields
  // `items` is read when `packs` is not an array, so an empty `packs` array still wins over a
  // filled `items`.
  return {
    packs: eachOf(Array.isArray(packs) ? packs : items, (pack) => normalizeStickerPack(pack, 'official')),
    stickers: eachOf(standaloneStickers, (sticker) => normalizeSticker(sticker)),
  }
}

export async function fetchMyStickerPacks(): Promise<StickerPack[]> {
  if (!getAccessToken()) return []
  const { packs } = await request('GET', 'my-sticker-packs')
  return eachOf(packs, readUserPack)
}

export async function fetchMyStickers(): Promise<Sticker[]> {
  if (!getAccessToken()) return []
  const { stickers } = await request('GET', 'my-stickers')
  return eachOf(stickers, (sticker) => normalizeSticker(sticker))
}

export async function postStickerPack(input: StickerPackInput): Promise<StickerPack> {
  const { pack } = await request('POST', 'my-sticker-packs', input)
  // The server has already said yes here, so this error means an unreadable answer, not a refusal.
  // `invalid` returns `never`, which lets `??` leave a plain `StickerPack`.
  return readUserPack(pack) ?? invalid('create_my_sticker_pack_invalid_response')
}

export async function putStickerPack(packId: string, input: StickerPackInput): Promise<StickerPack> {
  // Encoding keeps an id with a slash or a question mark inside one path segment.
  const { pack } = await request('PUT', `my-sticker-packs/${encodeURIComponent(packId)}`, input)
  return readUserPack(pack) ?? invalid('update_my_sticker_pack_invalid_response')
}

export async function removeStickerPack(packId: string): Promise<void> {
  await request('DELETE', `my-sticker-packs/${encodeURIComponent(packId)}`)
}

export async function patchStickerPackEnabled(packId: string, enabled: boolean): Promise<void> {
  await request('PATCH', `sticker-packs/${encodeURIComponent(packId)}/enabled`, { enabled })
}

export async function postSticker(input: NewStickerInput): Promise<Sticker> {
  const { sticker } = await request('POST', 'my-stickers', input)
  return normalizeSticker(sticker) ?? invalid('create_my_sticker_invalid_response')
}

export async function removeSticker(stickerId: string): Promise<void> {
  await request('DELETE', `my-stickers/${encodeURIComponent(stickerId)}`)
}

export async function postStickerToFront(stickerId: string): Promise<Sticker> {
  const { sticker } = await request('POST', `my-stickers/${encodeURIComponent(stickerId)}/move-to-front`)
  return normalizeSticker(sticker) ?? invalid('move_sticker_invalid_response')
}

/** What the server says of its refusal. */
export function stickerErrorText({ status, text, fields }: ApiAnswer): string {
  // An empty or blank body has no words to show, so the status stands in: 502 gives `请求失败 (502)`.
  if (!text.trim()) return `请求失败 (${status})`
  const { code, message, error } = fields
  if (code === 'wechat_sticker_pack_limit_reached') return stickerPackLimitText()
  return trimmedText(message) || trimmedText(error) || text.trim()
}

const readUserPack = (pack: unknown): StickerPack | null => normalizeStickerPack(pack, 'user')

function invalid(code: string): never {
  throw new Error(code)
}

async function request(method: ApiCall['method'], path: string, body?: object): Promise<Dictionary> {
  const answer = await send(method, path, body)
  if (answer.ok) return answer.fields
  // The status travels on the error, so a caller can tell refusals apart without parsing the text.
  throw Object.assign(new Error(stickerErrorText(answer)), { status: answer.status })
}

/** Each POST here makes a pack or a sticker, or moves one to the front. */
function send(method: ApiCall['method'], path: string, body?: object): Promise<ApiAnswer> {
  return callApi(`${CHAT_PATH}/${path}`, { method, body, once: method === 'POST' })
}
