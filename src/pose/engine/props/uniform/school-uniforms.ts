/*
 * Dresses both figures in track suits and returns the clothes as one group beside them. Trousers
 * and shoes are built alike for the two, then each gets a jacket, the pieces that lie on it and
 * sleeves. The figures' world matrices are brought up to date before anything is built, because
 * the clothes take their place from the posed bodies. Materials are handed to the builders from
 * here, so this is where the colours are decided.
 */
import { Group } from 'three'
import type { Figure } from '../../figures/figure'
import type { ArmState } from '../../layout/arm-state'
import { type AccessoryContext, armsOf } from '../accessories/accessory'
import { cachedStandardMaterial } from '../accessories/cached-materials'
import { findTorsoMesh, torsoSideAxis } from '../accessories/torso-frame'
import { buildChestMarks, buildCollarAndZip, buildCollarRim } from './jacket-details'
import { buildJacketTorso, type JacketCut } from './jacket-torso'
import { buildSleeve, type SleeveCut } from './sleeve'
import { buildShoes, buildTrouserLeg } from './trousers'
import { buildTrouserStripes } from './trouser-stripes'

const SCHOOL_UNIFORM_COLOURS = Object.freeze({ white: '#F3F5F8', navy: '#1E4FA3', darkBlue: '#173D82' })
const { white, navy, darkBlue } = SCHOOL_UNIFORM_COLOURS

const cloth = (color: string, roughness: number, metalness: number) =>
  cachedStandardMaterial(color, { roughness, metalness })

/**
 * Width factors of the trouser legs, looked up by the figure's `id`.
 */
const TROUSERS = { A: 1.13, B: 1.18 }

/** Track suits: A's jacket is white and blue, B's white with black stripes. */
export function buildSchoolUniforms({
  personA,
  personB,
  rig,
}: Pick<AccessoryContext, 'personA' | 'personB' | 'rig'>): Group {
  const uniforms = new Group()
  for (const figure of [personA, personB]) {
    // Updates parents and children as well. Without it, clothes placed from world matrices could
    // follow an earlier pose.
    figure.updateWorldMatrix(true, true)
    addTrousersAndShoes(uniforms, figure)
  }
  addJacket(uniforms, personA, {
    body: white,
    yoke: navy,
    hem: navy,
    radial: 1.055,
    yokeFrac: 0.26,
    hemFrac: 0.13,
  })
  const [collarA, zipA] = [cloth(darkBlue, 0.7, 0.05), cloth('#3A4A68', 0.42, 0.22)]
  // Repeats the jacket's 1.055, so that the zip lies on the cloth.
  uniforms.add(buildCollarAndZip(personA, { collarMat: collarA, zipMat: zipA, radial: 1.055 }))

  // Kept in one constant because the jacket, the zip and the back marks have to agree on it.
  const radial = 1.075
  // Bands of 0 leave the whole jacket in the body colour, so the yoke and hem colours here never
  // show.
  addJacket(uniforms, personB, { body: white, yoke: white, hem: white, radial, yokeFrac: 0, hemFrac: 0 })
  const [collarB, zipB] = [cloth(white, 0.68, 0.03), cloth('#1A1A1C', 0.4, 0.3)]
  const black = cloth('#1A1A1C', 0.5, 0.06)
  uniforms.add(
    buildCollarAndZip(personB, { collarMat: collarB, zipMat: zipB, radial }),
    buildCollarRim(personB, { rimMat: black }),
    buildChestMarks(personB, { markMat: black, radial }),
  )

  // The cut is a function of the arm, since B's stripes need a different direction on either side.
  const sleeves = (figure: Figure, cut: (arm: ArmState) => SleeveCut) =>
    armsOf(figure, rig).map((arm) => buildSleeve(arm, cut(arm)))
  const outside = torsoSideAxis(personB)
  uniforms.add(
    ...sleeves(personA, () => ({
      cloth: white,
      upper: navy,
      cuff: navy,
      upperUntil: 0.3,
      radiusScale: 1.16,
    })),
    ...sleeves(personB, ({ key }) => ({
      cloth: white,
      upperUntil: 0,
      radiusScale: 1.18,
      stripes: { material: black, towards: key === 'bLeft' ? outside.clone().negate() : outside },
    })),
  )
  return uniforms
}

/**
 * The stripes are given the finished trouser leg as well as the leg itself, so the leg has to be
 * built first.
 */
function addTrousersAndShoes(uniforms: Group, figure: Figure): void {
  const { id, poseRig } = figure.userData
  for (const leg of poseRig.legs) {
    const trouserLeg = buildTrouserLeg(leg, cloth(navy, 0.7, 0.05), TROUSERS[id])
    uniforms.add(...trouserLeg)
    uniforms.add(...buildTrouserStripes(figure, leg, trouserLeg, cloth('#F7F7F9', 0.5, 0.04)))
  }
  uniforms.add(...buildShoes(figure, cloth('#F4F4F6', 0.55, 0.06)))
}

function addJacket(uniforms: Group, figure: Figure, cut: JacketCut): void {
  const torso = findTorsoMesh(figure)
  // A figure without a torso mesh gets no jacket, and the rest of the uniform is still built.
  if (torso) uniforms.add(buildJacketTorso(torso, cut))
}
