import { getQuality } from '@/pose/composer/quality/quality'
import { colorUniforms, createSkyDome, type SkyDome } from './sky-dome'

/** A plain warm studio. */
export function buildLegacyBackdrop(): SkyDome {
  const dome = createSkyDome(
    getQuality().backdropSegLegacy,
    colorUniforms({ uTop: 0xfffdf9, uBottom: 0xe6d8ca }),
    /* glsl */ `
  return vec4(mix(uBottom, uTop, smoothstep(-3.0, 10.0, vPlace.y)), 1.0);
`,
  )
  dome.frustumCulled = true
  return dome
}

/** The film pass tone-maps all it gets: this is the light that comes out of it as the colour `c`. */
const LIGHT_FOR = /* glsl */ `
vec3 lightFor(vec3 c) {
  vec3 a = 1.0 - 0.983729 * c;
  vec3 b = 0.4329510 * c - 0.0245786;
  return 0.6 * (b + sqrt(b * b + 4.0 * a * (0.238081 * c + 0.000090537))) / (2.0 * a);
}`

/** A cream cyclorama whose tone wanders a little. */
export function buildFilmBackdrop(): SkyDome {
  return createSkyDome(
    getQuality().backdropSegThemed,
    colorUniforms({
      uTop: 0xfaf7f3,
      uMid: 0xf6f1eb,
      uBottom: 0xeadfd6,
      uPeach: 0xf0e8e0,
      uHaze: 0xe8ecf0,
    }),
    /* glsl */ `
  vec3 col = mix(uBottom, uMid, smoothstep(-0.42, 0.22, h));
  col = mix(col, uTop, smoothstep(0.12, 0.92, h));
  col = mix(col, uPeach, smoothstep(0.22, 0.95, d.x) * 0.045 * (1.0 - 0.38 * abs(h)));
  col = mix(col, uHaze, smoothstep(0.40, 0.98, h) * 0.08);
  col *= 1.0 - 0.08 * smoothstep(0.48, 1.22, length(vec2(d.x, 0.85 * d.z)));
  col *= 1.0 - 0.035 * smoothstep(0.62, 1.0, abs(d.x));
  float tone = sin(3.05 * d.x + 2.15 * d.y) * sin(2.62 * d.z + 1.38 * d.x)
    + 0.45 * sin(6.8 * d.x + 4.9 * d.y + 1.7 * d.z);
  return vec4(lightFor(clamp(col + 0.011 * tone, 0.0, 0.99)), 1.0);
`,
    LIGHT_FOR,
  )
}
