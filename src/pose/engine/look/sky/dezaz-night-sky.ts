/*
 * Builds the night stage's dome, with stars and moon written into the shader text as literals.
 * These are worked out once when the module loads, and the shader compares them with the direction
 * of each pixel. Only the sky's colours and its opacity are uniforms and can change later.
 */
import { Vector3 } from 'three'
import { getQuality } from '@/pose/composer/quality/quality'
import { colorUniforms, createSkyDome, type SkyDome } from './sky-dome'

/** Direction, size and brightness. They stand where a camera before the couple looks. */
const STARS: readonly (readonly [readonly [number, number, number], number, number])[] = [
  [[-0.62, 0.2, -0.76], 0.0075, 0.95],
  [[-0.38, 0.26, -0.88], 0.006, 0.72],
  [[-0.82, 0.14, -0.55], 0.0058, 0.68],
  [[0.48, 0.22, -0.84], 0.007, 0.88],
  [[0.7, 0.16, -0.68], 0.0055, 0.62],
  [[0.22, 0.27, -0.93], 0.0052, 0.58],
  [[-0.18, 0.18, -0.96], 0.005, 0.5],
  [[0.88, 0.2, -0.42], 0.0055, 0.52],
]

/**
 * Fixed notation keeps the decimal point and avoids exponents for small sizes: 1 becomes
 * `1.0000000`, where a bare `1` would be an integer to GLSL.
 */
const glslFloat = (value: number): string => value.toFixed(7)
const glslVector = (vector: Vector3): string => `vec3(${vector.toArray().map(glslFloat).join(', ')})`

/**
 * Each star becomes one statement that adds to `light`. Its direction is normalized because `star`
 * measures the distance to the unit vector `d`.
 */
const stars = STARS.map(
  ([direction, size, brightness]) =>
    `light += star(d, ${glslVector(new Vector3(...direction).normalize())}, ${glslFloat(size)}, ${glslFloat(brightness)});`,
)
/**
 * Once normalized, the cutting disc's centre lies about 0.023 from the moon's. Its radius is 0.8 *
 * 0.088 = 0.0704, so it reaches just past one edge of the moon and leaves a crescent on the other
 * side.
 */
const moon = new Vector3(-0.86, 0.15, -0.48).normalize()
/** The disc that takes its bite out of the moon. */
const moonCut = moon
  .clone()
  .add(new Vector3(0.058, 0.01, 0.02))
  .normalize()

/** A violet night with a crescent moon. */
export function buildDezazNightBackdrop(): SkyDome {
  const uniforms = {
    ...colorUniforms({ uTop: 0x151033, uMid: 0x2a1f5c, uBottom: 0x3d2d6e, uGlow: 0x5a3f82, uMoon: 0xfff4c8 }),
    uOpacity: { value: 1 },
  }
  const dome = createSkyDome(
    getQuality().backdropSegThemed,
    uniforms,
    /* glsl */ `
  vec3 col = mix(uBottom, uMid, smoothstep(-0.22, 0.22, h));
  col = mix(col, uTop, smoothstep(0.12, 0.88, h));
  float rise = (h - 0.02) / 0.42;
  col = mix(col, uGlow, exp(-rise * rise) * 0.28);

  float light = 0.0;
  ${stars.join('\n  ')}
  col += vec3(0.95, 0.96, 1.0) * light;

  const float R = 0.088;
  float away = distance(d, ${glslVector(moon)});
  float disc = 1.0 - smoothstep(R - 0.012, R, away);
  float cut = 1.0 - smoothstep(0.8 * R - 0.014, 0.8 * R, distance(d, ${glslVector(moonCut)}));
  float crescent = clamp(disc * (1.0 - cut), 0.0, 1.0);
  float halo = exp(-(away / 0.22) * (away / 0.22)) * 0.58;
  col = mix(col, uMoon, 0.72 * halo);
  col = mix(col, vec3(1.0, 0.97, 0.86), crescent);
  return vec4(col, uOpacity);
`,
    /* glsl */ `
float star(vec3 d, vec3 place, float size, float brightness) {
  float away = distance(d, place) / size;
  return brightness * (exp(-away * away) + 0.22 * exp(-away * away / 4.84));
}`,
  )
  dome.name = 'dezaz-night-backdrop'
  return dome
}
