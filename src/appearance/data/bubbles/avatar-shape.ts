/*
 * Computes corner radii for avatars drawn at several sizes, and the radius, stroke and blur of the
 * ring around them. Radii come out as CSS text, either '50%' for a circle or a px value rounded to
 * one decimal.
 */
import { parseAvatarRadiusPx, parseAvatarSizePx, pxNumber } from './appearance-numbers'

const CIRCLE = '50%'
const FULL_RADIUS = 30
const CIRCLE_RADII = ['50%', '999px', '9999px']

const round1 = (value: number) => Math.round(value * 10) / 10

/** The corner radius for an avatar that is drawn at another size. */
export function scaledAvatarRadius(avatarSize: unknown, avatarRadius: unknown, targetSize: unknown): string {
  const size = parseAvatarSizePx(avatarSize)
  const radius = parseAvatarRadiusPx(avatarRadius)
  const target = Number(targetSize)
  // A radius of half the size is already a circle: 20 on a 40px avatar gives '50%', which holds at
  // any target size.
  if (radius >= FULL_RADIUS || 2 * radius >= size) return CIRCLE
  // Radius 10 on a 40px avatar becomes 15px at 60; a target that isn't positive leaves it at 10px.
  return `${target > 0 ? round1((target / size) * radius) : radius}px`
}

/** The ring runs around the avatar, so its corners are wider by its width. */
export function momentRingRadius(avatarSize: number, avatarRadius: unknown, ringWidth: number): string {
  const width = Number.isFinite(ringWidth) ? Math.max(0, ringWidth) : 0
  const text = String(avatarRadius ?? '').trim()
  const given = text ? pxNumber(text) : NaN
  const radius = Math.max(0, Number.isNaN(given) ? FULL_RADIUS : given)
  // The negated comparison also catches a size of NaN, which then gives a circle.
  const isCircle = CIRCLE_RADII.includes(text.toLowerCase()) || !(avatarSize > 0) || 2 * radius >= avatarSize
  return isCircle ? CIRCLE : `${round1(radius + width)}px`
}

export function momentRingStroke(width: number): number {
  // Width 2 works out at 0.75 and is raised to 1, width 4 gives 1.5, and from 8 on it stays at 3.
  return width > 0 ? Math.min(3, Math.max(1, Math.round(width * 37.5) / 100)) : 0
}

export function momentRingBlur(width: number): number {
  return width > 0 ? Math.round(width * 3) : 0
}

/** `scaledRadius` belongs to an avatar of `baseSize`. */
export function callAvatarRingRadius(
  callAvatarSize: number,
  ringWidth: number,
  baseSize: number,
  scaledRadius: string,
): string {
  const radius = pxNumber(scaledRadius)
  // '50%' is no px number, so a circle stays a circle here.
  if (Number.isNaN(radius) || !(baseSize > 0)) return CIRCLE
  return `${round1((callAvatarSize / baseSize) * radius + ringWidth)}px`
}
