import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'
import { CHAT_PATH } from '../../data/api/chat-http'
import { isDictionary, trimmedText, type Dictionary } from '../../data/rules/read-values'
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

/** Nobody has answered yes or no: what was asked may be done all the same. */
export class StickerAnswerLost extends Error {}

export async function fetchOfficialStickers(): Promise<{ packs: StickerPack[]; stickers: Sticker[] }> {
  const response = await send('GET', 'sticker-packs')
  if (!response.ok) throw new Error(`sticker_packs_http_${response.status}`)
  const { packs, items, standaloneStickers } = await bodyOf(response)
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
  return readUserPack(pack) ?? invalid('create_my_sticker_pack_invalid_response')
}

export async function putStickerPack(packId: string, input: StickerPackInput): Promise<StickerPack> {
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
export async function stickerErrorText(response: Response): Promise<string> {
  const text = (await response.text().catch(() => '')).trim()
  if (!text) return `请求失败 (${response.status})`
  const { code, message, error } = parse(text)
  if (code === 'wechat_sticker_pack_limit_reached') return stickerPackLimitText()
  return trimmedText(message) || trimmedText(error) || text
}

const readUserPack = (pack: unknown): StickerPack | null => normalizeStickerPack(pack, 'user')

function invalid(code: string): never {
  throw new StickerAnswerLost(code)
}

async function request(method: string, path: string, body?: object): Promise<Dictionary> {
  const response = await send(method, path, body).catch((error: unknown) => {
    throw new StickerAnswerLost(error instanceof Error ? error.message : String(error))
  })
  if (response.ok) return bodyOf(response)
  const text = await stickerErrorText(response)
  throw response.status < 500 ? new Error(text) : new StickerAnswerLost(text)
}

function send(method: string, path: string, body?: object): Promise<Response> {
  const token = getAccessToken()
  return fetch(apiUrl(`${CHAT_PATH}/${path}`), {
    method,
    headers: {
      ...(token && { Authorization: `Bearer ${token}` }),
      ...(body && { 'Content-Type': 'application/json' }),
    },
    body: body && JSON.stringify(body),
  })
}

const bodyOf = async (response: Response): Promise<Dictionary> => parse(await response.text())

function parse(text: string): Dictionary {
  try {
    const body: unknown = JSON.parse(text)
    return isDictionary(body) ? body : {}
  } catch {
    return {}
  }
}
