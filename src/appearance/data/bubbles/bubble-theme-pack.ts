/*
 * Gives each bubble layout its own set of colours and sizes that survives switching to another.
 * The flat values hold the look in use, while the looks of layouts left behind sit as JSON text
 * under one more key. switchBubbleLayout reads that text, files a snapshot of the present look and
 * brings in the target's saved look or its preset. Reading and writing both pass through
 * knownPacks, so the same filter applies in both directions.
 */
import { isDictionary } from '@/platform/read-values'
import type { AppearanceValues } from '../presentation-record'
import {
  bubbleLayoutById,
  bubbleLayoutPadding,
  bubbleLayoutRadius,
  BUBBLE_LAYOUTS,
  DEFAULT_BUBBLE_LAYOUT,
  normalizeBubbleLayoutId,
  type BubbleLayoutId,
} from './bubble-layouts'
import { PEER_BUBBLE_CUSTOMIZED_KEYS } from './peer-bubble-color'
import { WECHAT_APPEARANCE_DEFAULTS as usual, WECHAT_APPEARANCE_KEYS as K } from './wechat-appearance'

/** What each layout keeps for itself. */
export const BUBBLE_PACK_KEYS: readonly string[] = [
  K.mineBg,
  K.mineBgTo,
  K.mineText,
  K.mineName,
  K.peerBg,
  K.peerBgTo,
  K.peerText,
  K.peerName,
  K.avatarSize,
  K.avatarRadius,
  K.layout,
  K.fillOpacity,
  K.radius,
  K.padding,
]

/** The looks of the layouts that the user has left, to find them again. */
export type BubbleThemePack = Partial<Record<BubbleLayoutId, AppearanceValues>>

/**
 * Values become trimmed text; blank ones and keys outside BUBBLE_PACK_KEYS fall away.
 */
const packValuesOf = (values: Record<string, unknown>): AppearanceValues =>
  Object.fromEntries(
    BUBBLE_PACK_KEYS.map((key) => [key, String(values[key] ?? '').trim()]).filter(([, text]) => text),
  )

/**
 * Walks the known layouts and not the input, so unknown ids are dropped, as are packs with no
 * values left. Input that is no dictionary gives no packs.
 */
function knownPacks(packs: unknown): BubbleThemePack {
  const entries = BUBBLE_LAYOUTS.flatMap(({ id }) => {
    const pack = isDictionary(packs) ? packs[id] : undefined
    const values = isDictionary(pack) ? packValuesOf(pack) : {}
    return Object.keys(values).length ? [[id, values] as const] : []
  })
  return Object.fromEntries(entries)
}

export function parseBubbleThemePack(text: string | null | undefined): BubbleThemePack {
  try {
    return knownPacks(JSON.parse(text?.trim() || '{}'))
  } catch {
    // Broken JSON counts as no saved looks, so switching layouts still works.
    return {}
  }
}

/** '' when there is nothing to keep. */
export function serializeBubbleThemePack(packs: BubbleThemePack): string {
  const known = knownPacks(packs)
  return Object.keys(known).length ? JSON.stringify(known) : ''
}

/**
 * Name colours are kept only for a layout that shows names. A missing radius or padding is filled
 * in from the layout, so 'wechat' without a radius is stored with '6px'.
 */
export function snapshotBubblePack(values: AppearanceValues): AppearanceValues {
  const { id, names } = bubbleLayoutById(values[K.layout])
  const { [K.mineName]: mineName, [K.peerName]: peerName, ...pack } = packValuesOf(values)
  return {
    ...pack,
    ...(names && mineName && { [K.mineName]: mineName }),
    ...(names && peerName && { [K.peerName]: peerName }),
    [K.layout]: id,
    [K.radius]: pack[K.radius] || `${bubbleLayoutRadius(id)}px`,
    [K.padding]: pack[K.padding] || `${bubbleLayoutPadding(id)}px`,
  }
}

/** What a layout looks like before anybody changes it. */
export function bubbleLayoutPresetValues(layoutId: unknown): AppearanceValues {
  // A face has one background per side, used for both ends of the gradient, which makes the bubble
  // plain. Name colours aren't part of a preset.
  const { id, radius, padding, face } = bubbleLayoutById(layoutId)
  return {
    [K.mineBg]: face?.mineBg ?? usual[K.mineBg]!,
    [K.mineBgTo]: face?.mineBg ?? usual[K.mineBgTo]!,
    [K.mineText]: face?.mineText ?? usual[K.mineText]!,
    [K.peerBg]: face?.peerBg ?? usual[K.peerBg]!,
    [K.peerBgTo]: face?.peerBg ?? usual[K.peerBgTo]!,
    [K.peerText]: face?.peerText ?? usual[K.peerText]!,
    [K.avatarSize]: face?.avatarSize ?? usual[K.avatarSize]!,
    [K.avatarRadius]: face?.avatarRadius ?? usual[K.avatarRadius]!,
    [K.layout]: id,
    [K.fillOpacity]: '1',
    [K.radius]: `${radius}px`,
    [K.padding]: `${padding}px`,
  }
}

export function defaultWechatBubbleValues(): AppearanceValues {
  return bubbleLayoutPresetValues(DEFAULT_BUBBLE_LAYOUT)
}

/** Puts the present look away and takes up the other layout as the user left it. */
export function switchBubbleLayout(values: AppearanceValues, targetLayoutId: unknown): AppearanceValues {
  const current = normalizeBubbleLayoutId(values[K.layout])
  const target = normalizeBubbleLayoutId(targetLayoutId)
  const given = Object.fromEntries(
    Object.entries(values)
      .map(([key, value]) => [key, String(value ?? '')] as const)
      .filter(([, text]) => text),
  )
  // Choosing the layout in use changes nothing but drops empty values; the saved looks stay as
  // they are.
  if (current === target) return given

  const packs = parseBubbleThemePack(given[K.themePack])
  // The target's look is taken out of the store because it becomes the one in use. The fresh
  // snapshot replaces an older one of the current layout.
  const { [target]: saved, ...others } = packs
  const themePack = serializeBubbleThemePack({ ...others, [current]: snapshotBubblePack(given) })
  // These keys must not leak from the old layout into the new. The mark for chosen peer colours
  // goes with the colours, and the pack text is written anew below.
  const dropped = new Set([...BUBBLE_PACK_KEYS, PEER_BUBBLE_CUSTOMIZED_KEYS.wechat, K.themePack])
  // From 'classic' to a 'wechat' never used before, the classic look is filed and the preset
  // brings '#95EC69'. For a saved look, the target id overrides the layout stored in it.
  return {
    ...Object.fromEntries(Object.entries(given).filter(([key]) => !dropped.has(key))),
    ...(saved ? { ...saved, [K.layout]: target } : bubbleLayoutPresetValues(target)),
    ...(themePack && { [K.themePack]: themePack }),
  }
}
