/*
 * Derives from the pieces and the source of an entry a set of yes-or-no answers, and from those
 * the CSS classes it is drawn with. albumEntryKinds comes first, and albumEntryClasses takes its
 * result together with the same entry. The answers aren't exclusive: a comment can be text only,
 * and a receipt usually has text as well.
 */
import { parseTarvoReceipt } from '../data/receipt/parse-receipt'
import { isTarvoSourceApp } from '../data/receipt/receipt-text'
import { isFriendCircleSource, isVoiceMemoSource } from '../data/source-labels'
import type { AlbumEntry } from './group-album-entries'

/**
 * Taken from the function's result, so a new answer there is known here without a second list.
 */
export type AlbumEntryKinds = ReturnType<typeof albumEntryKinds>

/** What an entry is made of, which decides how it is drawn. */
export function albumEntryKinds(entry: AlbumEntry) {
  const { fragments, sourceKind, sourceAppId } = entry
  // A set, so three photos are still one kind and the entry counts as image only.
  const kinds = new Set(fragments.map(({ kind }) => kind))
  const isOnly = (kind: 'text' | 'image' | 'audio') => kinds.size === 1 && kinds.has(kind)
  const isMemo = isVoiceMemoSource(entry) && kinds.has('audio')
  // Sound with text is a voice note unless it comes from a voice memo source, which makes it a
  // memo. Add a photo and it is no longer a voice note but, outside a memo source, mixed.
  const isVoiceNote =
    kinds.has('audio') && kinds.has('text') && !kinds.has('image') && !isVoiceMemoSource(entry)
  return {
    isText: isOnly('text'),
    hasAudio: kinds.has('audio'),
    isAudioOnly: isOnly('audio'),
    isImageOnly: isOnly('image'),
    isVoiceNote,
    isMemo,
    isMixed: kinds.size > 1 && !isVoiceNote && !isMemo,
    isFriendCircle: isFriendCircleSource(entry),
    /** A photo by itself, on its own white edge. */
    isPrint: isOnly('image') && !isFriendCircleSource(entry),
    isComment: sourceKind === 'comment',
    isReceipt: isTarvoSourceApp(sourceAppId) && parseTarvoReceipt(receiptTextOf(entry)) !== null,
    isWallet: entry.walletSnapshot !== null,
  }
}

/**
 * Joined with nothing in between, because the pieces are slices of one body and may break in the
 * middle of a line; a separator would change the text that is parsed. Pieces without text add
 * nothing.
 */
export function receiptTextOf({ fragments }: AlbumEntry): string {
  return fragments.map(({ text = '' }) => text).join('')
}

/**
 * Tape and variant classes are always on, with the value in the name. The sticker class is on only
 * when there is a sticker, though its name is built from the position either way.
 */
export function albumEntryClasses(entry: AlbumEntry, kinds: AlbumEntryKinds): Record<string, boolean> {
  const { tapeStyle, tapePosition, stickerAssetId, stickerPosition } = entry.appearance
  return {
    'album-entry--text': kinds.isText,
    'album-entry--audio': kinds.hasAudio,
    'album-entry--audio-only': kinds.isAudioOnly,
    'album-entry--image-only': kinds.isImageOnly,
    'album-entry--print': kinds.isPrint,
    'album-entry--voice-note': kinds.isVoiceNote,
    'album-entry--mixed': kinds.isMixed,
    'album-entry--friendcircle': kinds.isFriendCircle,
    'album-entry--comment': kinds.isComment,
    'album-entry--receipt': kinds.isReceipt,
    'album-entry--wallet': kinds.isWallet,
    'album-entry--wallet-continued': kinds.isWallet && entry.continued,
    'album-entry--continued': entry.continued,
    [`album-entry--variant-${entry.visualVariant}`]: true,
    [`album-entry--tape-${tapeStyle}`]: true,
    [`album-entry--tape-position-${tapePosition}`]: true,
    [`album-entry--sticker-${stickerPosition}`]: stickerAssetId !== null,
  }
}
