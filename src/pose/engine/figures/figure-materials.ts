/*
 * Builds the set of materials that both figures and their props are drawn with, in one of two
 * looks chosen by the theme. Most entries go through one factory, which takes a colour and a
 * roughness, adds the look's surface values and lets an entry's own extras win. Unlit blush and
 * glint and the plain standard materials are made directly. At the end the whole set is marked as
 * shared, so that clearing away one solve's objects leaves the materials intact for the next.
 */
import {
  Color,
  type ColorRepresentation,
  DoubleSide,
  type Material,
  MeshBasicMaterial,
  MeshPhysicalMaterial,
  type MeshPhysicalMaterialParameters,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
} from 'three'
import { STAGE_THEME, type StageTheme } from '../look/stage-theme'
import { markShared } from './shared-resources'
import type { PoseSettings } from './proportions'

export const BASE_COLORS = Object.freeze({
  skin: '#f2bea8',
  eye: '#292725',
  phone: '#24262b',
  phoneScreen: '#3a3f47',
})

const FILM_SKIN = '#eac9bb'

/**
 * Spread between the base values and the extras, so an entry can still replace single fields, as
 * the film skin does with its sheen and clearcoat.
 */
const FILM_SURFACE = {
  clearcoat: 0.02,
  clearcoatRoughness: 0.86,
  sheen: 0.22,
  sheenRoughness: 0.7,
  sheenColor: '#eee8e2',
}

/** The soft, slightly waxy surface that figures and the props of actions share. */
export function makeFigureMaterial(
  color: ColorRepresentation,
  roughness: number,
  extras: MeshPhysicalMaterialParameters = {},
  theme: StageTheme = STAGE_THEME,
): MeshPhysicalMaterial {
  // Film adds 0.14 to the roughness and stops at 0.96: 0.68 becomes 0.82, while 0.9 would reach
  // 1.04 and is cut to 0.96. A roughness given in the extras would skip this step, since they are
  // spread last.
  const film = theme === 'film'
  return new MeshPhysicalMaterial({
    color,
    metalness: 0,
    roughness: film ? Math.min(0.96, roughness + 0.14) : roughness,
    ...(film ? FILM_SURFACE : { clearcoat: 0.055, clearcoatRoughness: 0.68 }),
    ...extras,
  })
}

/** The shade that goes with a person's colour. */
export const darkenColor = (color: ColorRepresentation): Color => new Color(color).multiplyScalar(0.78)

const standard = (parameters: MeshStandardMaterialParameters) => new MeshStandardMaterial(parameters)

/** Made once for a stage and used by both figures, their arms, hands and props, in every solve. */
export function createFigureMaterials(
  { colorA, colorB }: Pick<PoseSettings, 'colorA' | 'colorB'>,
  theme: StageTheme = STAGE_THEME,
) {
  const film = theme === 'film'
  // Binds the theme once, so that no entry below can mix the two looks.
  const soft = (color: ColorRepresentation, roughness: number, extras?: MeshPhysicalMaterialParameters) =>
    makeFigureMaterial(color, roughness, extras, theme)
  // Tone mapping would bleach a faint red to the colour of the skin below it.
  const blush = (opacity: number) =>
    new MeshBasicMaterial({
      color: film ? '#e4b5a6' : '#ee8878',
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      opacity,
      toneMapped: false,
    })

  // The keys are part of the contract: a preset's `blushKey` picks its entry here by name, and the
  // exported type is derived from this object.
  const materials = {
    a: soft(colorA, 0.68),
    b: soft(colorB, 0.68),
    aDark: soft(darkenColor(colorA), 0.74),
    bDark: soft(darkenColor(colorB), 0.74),
    skin: film
      ? soft(FILM_SKIN, 0.62, {
          sheen: 0.16,
          sheenRoughness: 0.74,
          sheenColor: '#f0ebe6',
          clearcoat: 0.012,
        })
      : soft(BASE_COLORS.skin, 0.62),
    eye: soft(BASE_COLORS.eye, 0.48, { clearcoat: 0 }),
    glint: new MeshBasicMaterial({ color: '#fffaf4', toneMapped: false }),
    blushA: blush(film ? 0.4 : 0.62),
    blushB: blush(film ? 0.34 : 0.55),
    phone: soft(BASE_COLORS.phone, 0.48),
    phoneScreen: standard({ color: BASE_COLORS.phoneScreen, roughness: 0.22, metalness: 0.05 }),
    /** The stage puts its live picture here. */
    phoneDisplay: standard({
      color: '#fff6e9',
      roughness: 0.34,
      metalness: 0,
      emissive: '#ffe2bd',
      emissiveIntensity: 0.08,
    }) as Material,
    lens: standard({ color: '#090a0d', roughness: 0.18, metalness: 0.1 }),
    paper: soft('#f3e9dd', 0.88),
    paperDark: soft('#d8c3ae', 0.9),
    wax: soft('#b4574f', 0.68),
    chocolateBox: soft('#6f4439', 0.64),
    chocolateRibbon: soft('#c1786b', 0.62),
    stem: soft('#5f8066', 0.82),
    leaf: soft('#789b77', 0.8),
    rose: soft('#d77f84', 0.74),
    roseDark: soft('#a85762', 0.7),
    ringBox: soft('#39424d', 0.56),
    ringBoxLid: soft('#5f6e7b', 0.52),
    gold: soft('#d6ad58', 0.32, { metalness: 0.42, clearcoat: 0.18 }),
    gem: soft('#c9edf1', 0.18, { metalness: 0.08, transparent: true, opacity: 0.92 }),
    umbrellaShaft: soft('#15171a', 0.46),
    umbrellaFabric: soft('#1c1e22', 0.72, { side: DoubleSide }),
  }
  // `disposeObjectTree` passes over marked materials. They are not in the page's own set either,
  // so `freePageResources` doesn't reach them.
  Object.values(materials).forEach(markShared)
  return materials
}

/**
 * Derived from the factory, so a new entry is known to the builders without a second list.
 */
export type FigureMaterials = ReturnType<typeof createFigureMaterials>
