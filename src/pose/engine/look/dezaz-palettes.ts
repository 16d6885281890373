/**
 * Colours for the dezaz stage by day and by night, as hex numbers with an opacity for the shadow.
 * Both palettes are frozen, so code that wants to blend or change them has to work on values of
 * its own.
 */
export interface StagePalette {
  readonly background: number
  readonly fog: number
  readonly ground: number
  readonly shadow: number
  readonly shadowOpacity: number
}

export const DEZAZ_DAY_PALETTE: StagePalette = Object.freeze({
  background: 0xfffdf6,
  fog: 0xfffcf2,
  ground: 0xfffaf0,
  shadow: 0x8a7e6c,
  shadowOpacity: 0.07,
})

export const DEZAZ_NIGHT_PALETTE: StagePalette = Object.freeze({
  background: 0x171338,
  fog: 0x2a2458,
  ground: 0x2c3148,
  shadow: 0x12141c,
  shadowOpacity: 0.2,
})
