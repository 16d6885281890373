/*
 * Gives each kind of slip an icon and two glow colours; the Record type makes the compiler ask for
 * an entry whenever a kind is added.
 */
import type { MineSlipKind } from './mine-slips'

interface SlipLook {
  icon: string
  /** From the upper left and the lower right. */
  glows: readonly [string, string]
}

/**
 * Takes bare channel lists, red, green, blue and opacity, and wraps them into rgba() here.
 */
const look = (icon: string, a: string, b: string): SlipLook => ({ icon, glows: [`rgba(${a})`, `rgba(${b})`] })
/**
 * Kept apart because the empty slip shares this very look.
 */
const overview = look('ph-receipt', '255, 240, 160, 0.95', '255, 215, 163, 0.8')

export const SLIP_LOOKS: Readonly<Record<MineSlipKind, SlipLook>> = {
  overview,
  shops: look('ph-storefront', '255, 223, 174, 0.95', '255, 240, 160, 0.8'),
  dishes: look('ph-bowl-food', '255, 233, 166, 0.95', '255, 201, 160, 0.8'),
  receiver: look('ph-hand-heart', '255, 227, 189, 0.95', '255, 217, 220, 0.75'),
  giver: look('ph-heart', '255, 234, 168, 0.95', '255, 224, 192, 0.8'),
  busiest: look('ph-calendar-blank', '255, 224, 138, 0.95', '255, 227, 189, 0.8'),
  night: look('ph-clock', '255, 205, 170, 0.95', '255, 224, 192, 0.8'),
  invest: look('ph-coins', '255, 233, 166, 0.95', '255, 215, 163, 0.8'),
  wished: look('ph-star-four', '255, 240, 160, 0.95', '255, 215, 163, 0.8'),
  boss: look('ph-crown-simple', '255, 224, 138, 0.95', '255, 217, 190, 0.8'),
  end: look('ph-sparkle', '255, 227, 189, 0.95', '255, 240, 160, 0.8'),
  empty: overview,
}
