/*
 * Holds the built-in papers, envelopes, letter sizes and fonts, and stores the surfaces that users
 * design themselves. Own surfaces lie by user and kind in the `letterSurfaces` slice, and
 * `surfacesOf` lists them ahead of the stock. Saving and deleting search only the user's own list,
 * so a stock key counts as missing there. Both compare the revision sent with the stored one,
 * which refuses changes based on an outdated copy.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { ApiFailure, isRecord, text } from '../http'

export type SurfaceKind = 'paper' | 'envelope'

interface Surface {
  key: string
  label: string
  custom?: true
  /**
   * Starts at 1 and rises by one with each later save; a client sends back the one it last saw.
   */
  revision: number
  appearance: Record<string, unknown>
}

/**
 * `look` is spread last, so it overrides the defaults and may add fields: `design_grid` gets
 * `lines: 'grid'` and a `lineOpacity`, but keeps the spacing of 32.
 */
const paper = (label: string, key: string, look: Record<string, unknown>): Surface => ({
  key,
  label,
  revision: 1,
  appearance: {
    version: 1,
    texture: 'plain',
    color: '#ffffff',
    ink: '#353535',
    lines: 'none',
    spacing: 32,
    weight: 1,
    lineColor: '#b6b0a2',
    frame: 'none',
    decoration: 'none',
    ...look,
  },
})

const PAPERS: Surface[] = [
  paper('棉纸', 'design_cotton', { texture: 'cotton', color: '#fdfaf3', ink: '#3c2a24' }),
  paper('横格', 'design_ruled', { lines: 'ruled', color: '#fffdf8', lineColor: '#c8b79a' }),
  paper('方格', 'design_grid', { lines: 'grid', color: '#fdfdff', lineColor: '#b9c6d8', lineOpacity: 0.4 }),
  paper('月夜', 'design_moon', { color: '#f1f2f9', ink: '#34395a', decoration: 'moon', frame: 'thin' }),
  paper('枝叶', 'design_leaf', { texture: 'linen', color: '#f5f8ee', ink: '#3c4a34', decoration: 'leaf' }),
  paper('花笺', 'design_flower', { color: '#fdf1f0', ink: '#6b3f45', decoration: 'flower', frame: 'thin' }),
]

const ENVELOPES: [key: string, label: string][] = [
  ['normal_cotton', '暖白棉纸'],
  ['normal_blue', '青灰信笺'],
  ['normal_kraft', '暖棕牛皮纸'],
  ['normal_deep_pine', '韩系鼠尾草'],
  ['romantic_blush', '雾粉玫瑰'],
  ['romantic_wisteria', '月白紫藤'],
  ['romantic_apricot', '杏桃奶油'],
  ['romantic_noir_ribbon', '黑缎'],
]

/**
 * `narrateAmount` is what the narrator charges for the first reading of a letter, 2 batteries for
 * `letter`; later readings cost 0.
 */
export const TIERS = [
  { tierKey: 'note', title: '短笺', maxChars: 200, sendAmount: 1, narrateAmount: 1 },
  { tierKey: 'letter', title: '信', maxChars: 800, sendAmount: 2, narrateAmount: 2 },
  { tierKey: 'long', title: '长信', maxChars: 3000, sendAmount: 5, narrateAmount: 4 },
]

export const TYPES = [
  { typeKey: 'normal', enabled: true },
  { typeKey: 'time_capsule', enabled: true },
  { typeKey: 'festival', enabled: false },
]

export const FONTS = ['letter_default', 'letter_songti', 'letter_kaiti', 'letter_yuanti'].map((fontKey) => ({
  fontKey,
}))

const STOCK: Record<SurfaceKind, Surface[]> = {
  paper: PAPERS,
  envelope: ENVELOPES.map(([key, label]) => ({
    key,
    label,
    revision: 1,
    appearance: { version: 1, skinKey: key, sealKey: key, color: null },
  })),
}

export function stockLook(paperKey: string, envelopeKey: string, fontKey: string): Record<string, unknown> {
  // Looks only through the stock. The key of an own surface yields undefined, and JSON then leaves
  // that field out.
  const appearanceOf = (kind: SurfaceKind, key: string) =>
    STOCK[kind].find((each) => each.key === key)?.appearance
  const appearance = {
    version: 1,
    paper: appearanceOf('paper', paperKey),
    envelope: appearanceOf('envelope', envelopeKey),
  }
  return { paperKey, envelopeKey, fontKey, appearance }
}

type Own = Record<string, Record<SurfaceKind, Surface[]>>

/**
 * The empty lists are put into the state, not just returned, so callers edit the stored arrays in
 * place and have to call `changed()` afterwards.
 */
const ownOf = (backend: Backend, userId: string) =>
  (backend.state.slice<Own>('letterSurfaces', () => ({}))[userId] ??= { paper: [], envelope: [] })

export function surfacesOf(backend: Backend, userId: string, kind: SurfaceKind): Surface[] {
  // A new array, so adding or sorting doesn't disturb the stored lists; the entries themselves are
  // shared.
  return [...ownOf(backend, userId)[kind], ...STOCK[kind]]
}

export function isSurfaceKind(kind: string): kind is SurfaceKind {
  return kind === 'paper' || kind === 'envelope'
}

/** A repeated request of the same id finds its first result. */
export function saveSurface(
  backend: Backend,
  userId: string,
  kind: SurfaceKind,
  input: Record<string, unknown>,
  key?: string,
): Surface {
  const own = ownOf(backend, userId)[kind]
  const { appearance } = input
  if (!isRecord(appearance) || appearance.version !== 1)
    throw new ApiFailure(400, 'letter_paper_style_invalid')
  // Blank or missing labels get the default name; longer ones are cut to 20 UTF-16 units.
  const label = text(input.label).trim().slice(0, 20) || '我的样式'
  // With `key` this is an edit, without it a creation. The request id `a1` becomes `custom-a1`,
  // which a retry finds again; without a request id every call creates a new surface.
  const id = key ?? `custom-${text(input.requestId) || randomUUID()}`
  const known = own.find((each) => each.key === id)
  // Comes before the revision check, so a retry needs no revision. The stored surface is returned
  // unchanged, even if the input differs.
  if (!key && known) return known
  if (key && !known) throw new ApiFailure(404, 'letter_appearance_missing')
  // If two phones both edit revision 3, the first save makes it 4 and the second gets the
  // conflict. The comparison is strict: the string `3` doesn't match either.
  if (known && known.revision !== input.revision) throw new ApiFailure(409, 'letter_appearance_conflict')
  const saved: Surface = { key: id, label, custom: true, revision: (known?.revision ?? 0) + 1, appearance }
  // An edited surface keeps its place in the list; a new one goes to the front.
  if (known) own[own.indexOf(known)] = saved
  else own.unshift(saved)
  backend.state.changed()
  return saved
}

export function deleteSurface(
  backend: Backend,
  userId: string,
  kind: SurfaceKind,
  key: string,
  revision: unknown,
) {
  const own = ownOf(backend, userId)[kind]
  const known = own.find((each) => each.key === key)
  if (!known) throw new ApiFailure(404, 'letter_appearance_missing')
  // `revision` may be anything the caller received; only the exact stored number lets the deletion
  // through.
  if (known.revision !== revision) throw new ApiFailure(409, 'letter_appearance_conflict')
  own.splice(own.indexOf(known), 1)
  backend.state.changed()
}
