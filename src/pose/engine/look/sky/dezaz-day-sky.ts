/*
 * Builds the day stage's dome. The shader blends three colours by height, then mixes in at most 11
 * % of a glow that is strongest just below the horizon, at h = -0.04.
 */
import { getQuality } from '@/pose/composer/quality/quality'
import { colorUniforms, createSkyDome, type SkyDome } from './sky-dome'

/** White above, pale yellow towards the horizon. */
export function buildDezazDayBackdrop(): SkyDome {
  const uniforms = {
    ...colorUniforms({ uTop: 0xffffff, uMid: 0xfffef6, uBottom: 0xfff9d6, uGlow: 0xfff6c8 }),
    uOpacity: { value: 1 },
  }
  return createSkyDome(
    getQuality().backdropSegThemed,
    uniforms,
    /* glsl */ `
  vec3 col = mix(uBottom, uMid, smoothstep(-0.06, 0.34, h));
  col = mix(col, uTop, smoothstep(0.08, 0.85, h));
  float rise = (h + 0.04) / 0.38;
  float glow = exp(-rise * rise) * 0.11 * (0.75 + 0.25 * (1.0 - 0.3 * abs(d.x)));
  return vec4(mix(col, uGlow, glow), uOpacity);
`,
  )
}
