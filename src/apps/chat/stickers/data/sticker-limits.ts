export const USER_PACK_LIMIT = 20
export const PACK_STICKER_LIMIT = 14
/** Of a pack's title and of a sticker's caption, in characters as a person counts them. */
export const STICKER_TEXT_LIMIT = 6

export const canCreateUserStickerPack = (packCount: number): boolean => packCount < USER_PACK_LIMIT

export const stickerPackLimitText = (): string => `最多创建 ${USER_PACK_LIMIT} 个表情包`

export const clipStickerText = (text: string): string =>
  [...text.trim()].slice(0, STICKER_TEXT_LIMIT).join('')

export function isStickerCaption(text: string): boolean {
  const { length } = [...text.trim()]
  return length > 0 && length <= STICKER_TEXT_LIMIT
}
