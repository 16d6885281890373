import { Vector3 } from 'three'

/** Where the sheet looks from; the front is the action's own camera when it has one. */
const DIRECTIONS: Readonly<Record<string, Vector3>> = {
  front: new Vector3(0.11, 0.17, 0.98),
  back: new Vector3(-0.35, 0.2, -0.95),
  left: new Vector3(-1, 0.12, 0.15),
  right: new Vector3(1, 0.12, 0.15),
  top: new Vector3(0.1, 1.6, 0.9),
  low: new Vector3(0.25, -0.02, 1),
}

export interface SheetOptions {
  /** Empty for all. */
  readonly ids: readonly string[]
  readonly heightA: number
  readonly heightB: number
  readonly colorA: string
  readonly colorB: string
  /** None: as the action wants it. */
  readonly direction: Vector3 | null
  /** Only the phone's own picture, for selfies. */
  readonly selfie: boolean
  /** Props and clothes in place of the actions. */
  readonly props: boolean
  /** Close enough for a small card: faces where they tell the pose. */
  readonly card: boolean
  readonly night: boolean
  readonly width: number
  readonly height: number
  /** Larger than 1 comes closer. */
  readonly zoom: number
  /** Looks at this part of the couple's height, from 0 to 1. */
  readonly aim: number
}

/** `?a=155&b=185&from=back&night&ids=scene-stroll,scene-free&w=300&h=400` */
export function readSheetOptions(search: string): SheetOptions {
  const given = new URLSearchParams(search)
  const number = (name: string, usual: number) => Number(given.get(name)) || usual
  const width = number('w', 300)
  return {
    ids: given.get('ids')?.split(',') ?? [],
    heightA: number('a', 165),
    heightB: number('b', 185),
    colorA: given.get('colorA') ?? '#c3b2ce',
    colorB: given.get('colorB') ?? '#5a5a64',
    direction: DIRECTIONS[given.get('from') ?? ''] ?? null,
    selfie: given.get('from') === 'phone',
    props: given.has('props'),
    card: given.has('card'),
    night: given.has('night'),
    width,
    height: number('h', Math.round(width * 1.25)),
    zoom: number('zoom', 1),
    aim: number('aim', 0.5),
  }
}
