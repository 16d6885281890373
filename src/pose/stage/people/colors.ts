/*
 * Fades the couple's colours over 200 ms. setColors stores the goal at once and starts a tween,
 * and stepColors paints the shared materials until it is over.
 */
import { Color } from 'three'
import { darkenColor } from '../../engine/figures/figure-materials'
import type { Both } from '../../engine/figures/person'
import { easedProgress } from '../animations'
import type { Stage } from '../stage'

function paint({ materials }: Stage, { A, B }: Both<Color>): void {
  materials.a.color.copy(A)
  materials.b.color.copy(B)
  materials.aDark.color.copy(darkenColor(A))
  materials.bDark.color.copy(darkenColor(B))
}

export function setColors(stage: Stage, colorA: string, colorB: string): void {
  const { settings, materials } = stage
  settings.colorA = colorA
  settings.colorB = colorB
  stage.colorAnimation = {
    start: performance.now(),
    duration: 200,
    from: { A: materials.a.color.clone(), B: materials.b.color.clone() },
    to: { A: new Color(colorA), B: new Color(colorB) },
  }
}

export function stepColors(stage: Stage, now: number): void {
  const { colorAnimation } = stage
  if (!colorAnimation) return
  const { from, to } = colorAnimation
  const progress = easedProgress(colorAnimation, now)
  const at = (person: 'A' | 'B') => from[person].clone().lerp(to[person], progress)
  paint(stage, { A: at('A'), B: at('B') })
  if (progress === 1) stage.colorAnimation = null
}

/**
 * An endless time takes the tween to its end, which paints the goal and clears it.
 */
export const settleColors = (stage: Stage): void => stepColors(stage, Infinity)
