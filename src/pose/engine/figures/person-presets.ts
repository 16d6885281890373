/*
 * Holds one frozen set of factors for each person, which the torso, leg and head builders multiply
 * into the shared proportions.
 */
import type { PersonId } from './person'

/** What makes the two look different: factors on the shared proportions. */
export interface PersonPreset {
  readonly shoulderScale: number
  readonly torsoWidth: number
  /**
   * Affects only part of the depth: `torsoDimensions` keeps 35% fixed and reaches 0.1 at a factor
   * of 0.87.
   */
  readonly torsoDepth: number
  readonly hipWidth: number
  readonly legRadius: number
  readonly handScale: number
  /**
   * Width and length of the foot; its height stays.
   */
  readonly footScale: number
  readonly neckScale: number
  /**
   * Also enters the depth of nose and blush, so they stay on the skin.
   */
  readonly headScaleY: number
  readonly headScaleZ: number
  readonly eyeSpacing: number
  readonly eyeScale: number
  readonly noseScale: number
  readonly blushKey: 'blushA' | 'blushB'
  readonly blushScale: number
}

/**
 * Freezing is shallow, so the inner objects are frozen too.
 */
export const PERSON_PRESETS: Readonly<Record<PersonId, PersonPreset>> = Object.freeze({
  A: Object.freeze({
    shoulderScale: 0.9,
    torsoWidth: 0.84,
    torsoDepth: 0.86,
    hipWidth: 0.85,
    legRadius: 0.84,
    handScale: 0.94,
    footScale: 0.975,
    neckScale: 0.96,
    headScaleY: 1.018,
    headScaleZ: 0.982,
    eyeSpacing: 1.04,
    eyeScale: 1.04,
    noseScale: 0.94,
    blushKey: 'blushA',
    blushScale: 1.06,
  }),
  B: Object.freeze({
    shoulderScale: 0.92,
    torsoWidth: 0.87,
    torsoDepth: 0.87,
    hipWidth: 0.87,
    legRadius: 0.86,
    handScale: 0.98,
    footScale: 1.018,
    neckScale: 1.035,
    headScaleY: 1.035,
    headScaleZ: 0.956,
    eyeSpacing: 0.985,
    eyeScale: 0.98,
    noseScale: 1.06,
    blushKey: 'blushB',
    blushScale: 0.95,
  }),
})
