/*
 * Builds a selfie action from who holds the phone and on which side of the picture. The side
 * becomes a sign that mirrors positions, turns and leans, while the holder decides the roles, the
 * depths and which arms get targets. Computed keys then assign the values to A and B.
 */
import type { PersonId, Side } from '../../figures/person'
import type { ActionDefinition } from '../action-types'
import { defineAction } from '../define-action'

interface SelfieVariant {
  id: string
  label: string
  /** Who holds the phone, and on which side of the picture. */
  holder: PersonId
  side: Side
}

/** The stage poses a selfie by its own solver; what it takes from here are names, props and supports. */
export function makeOfficialSelfieAction({ id, label, holder, side }: SelfieVariant): ActionDefinition {
  // Left in the picture is negative x. With side 'left' and holder 'A', s is -1: A stands at x =
  // -0.16, B at 0.17, and A's right hand takes the phone.
  const s = side === 'left' ? -1 : 1
  const isHeldByA = holder === 'A'
  const partner = isHeldByA ? 'B' : 'A'
  // Somebody facing the camera has the right hand on the picture's left, so this picks the outer
  // hand.
  const phoneHand = side === 'left' ? 'right' : 'left'
  // A stands nearer to the camera in both cases: 0.05 against -0.1, or 0.07 against -0.07.
  const [primaryZ, secondaryZ] = isHeldByA ? [0.05, -0.1] : [-0.07, 0.07]
  const torsoRoll = (person: PersonId) => s * (person === holder ? 0.03 : -0.02)
  const hanging = (person: PersonId, hand: Side, x: number) =>
    ({ owner: person, side: hand, kind: 'torso', person, point: [x, -0.38, -0.02] }) as const
  // stance and placement both state the depths and yaws, so a change to one has to be made in the
  // other.
  return defineAction({
    id,
    label,
    category: 'selfieOfficial',
    solver: 'phone',
    roles: { primary: holder, secondary: partner },
    stance: {
      primarySide: side,
      span: 0.36,
      primaryZ,
      secondaryZ,
      primaryYaw: s * 0.06,
      secondaryYaw: -s * 0.32,
    },
    placement: {
      [holder]: { x: s * 0.16, y: 0, z: primaryZ, yaw: s * 0.06 },
      [partner]: { x: -s * 0.17, y: 0, z: secondaryZ, yaw: -s * 0.32 },
    },
    body: {
      A: { torsoPitch: 0, torsoRoll: torsoRoll('A') },
      B: { torsoPitch: 0.29, torsoRoll: torsoRoll('B') },
    },
    head: { [holder]: { yaw: s * 0.24, pitch: 0.08 }, [partner]: { yaw: s * 0.18, pitch: -0.03 } },
    handProps: {
      [holder]: { [side]: null, [phoneHand]: 'phone' },
      [partner]: { left: null, right: null },
    },
    armTargets: [
      { owner: holder, side: phoneHand, kind: 'torso', person: holder, point: [s * 0.1, 0.3, 0.26] },
      hanging(holder, side, -s * (isHeldByA ? 0.16 : 0.1)),
      ...(isHeldByA ? [hanging('B', 'left', 0.12), hanging('B', 'right', -0.12)] : []),
    ],
    armReachScale: { [holder]: 1.3 },
    supports: [
      { person: 'A', kind: 'floor' },
      { person: 'B', kind: 'floor' },
    ],
    camera: { direction: [0.35, 0.18, 1], distanceScale: 1.1 },
    manualOverlap: true,
    lookAtPhone: true,
  })
}
