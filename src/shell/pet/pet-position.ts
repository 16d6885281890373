import { LocalStorageAdapter } from '@/platform/storage'

export interface PetWidgetPosition {
  side: 'left' | 'right'
  /** From the container's top to the pet's. */
  y: number
}

const storage = new LocalStorageAdapter()
const MARGIN = 16
export const PET_SIZE = 48
const LIFT = 96

/** Keeps the pet clear of both edges; in a container that is too small it stands at the first. */
export const clampToContainer = (position: number, length: number): number =>
  Math.min(Math.max(position, MARGIN), Math.max(MARGIN, length - PET_SIZE - MARGIN))

export const defaultTop = (height: number): number => clampToContainer(height - PET_SIZE - LIFT, height)

/** The edge that is nearer to the pet's centre. */
export const sideOf = (left: number, width: number): PetWidgetPosition['side'] =>
  left + PET_SIZE / 2 < width / 2 ? 'left' : 'right'

const keyOf = (userId: string): string => `corvanepet:widget-pos:${userId || 'anon'}`

export function readPetPosition(userId: string): PetWidgetPosition | null {
  try {
    const { side, y } = Object(JSON.parse(storage.getItem(keyOf(userId)) ?? 'null'))
    return Number.isFinite(y) ? { side: side === 'left' ? 'left' : 'right', y } : null
  } catch {
    return null
  }
}

export function storePetPosition(userId: string, position: PetWidgetPosition): void {
  try {
    storage.setItem(keyOf(userId), JSON.stringify(position))
  } catch {
    // It stands at its usual place next time.
  }
}
