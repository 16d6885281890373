/*
 * Supplies the shader that turns a linear-light scene texture into a finished film picture. The
 * vertex stage passes positions straight through, so the mesh must already span -1 to 1. The
 * fragment stage tone-maps and encodes each sample first, then applies glow, colour, contrast,
 * vignette, light leak and grain in that order, and clamps last.
 */
import { type IUniform, type Texture, Vector2 } from 'three'

/**
 * Names the three uniforms that the pass writes on each frame; the others are only loosely typed
 * through the record.
 */
export interface FilmPassUniforms extends Record<string, IUniform> {
  readonly tDiffuse: IUniform<Texture | null>
  readonly resolution: IUniform<Vector2>
  readonly time: IUniform<number>
}

const VERTEX = /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = vec4(position.xy, 0.0, 1.0);
}`

/**
 * Eight taps lie 45 degrees apart, four at 1.7 pixels and four at 3.1, and glow only by their luma
 * above `bloomKnee`. With the knee at 0.91, a luma of 0.96 gives e = 0.05 and a weight of 0.0025 /
 * 0.095, about 0.026. Later the shoulder bends what exceeds 0.92 towards 1.0 without reaching it.
 */
const FRAGMENT = /* glsl */ `
#include <tonemapping_pars_fragment>
varying vec2 vUv;
uniform sampler2D tDiffuse;
uniform vec2 resolution;
uniform float time;
uniform float grainAmount;
uniform float bloomAmount;
uniform float warmth;
uniform float sat;
uniform float leakStrength;
uniform float vignette;
uniform float bloomKnee;

float luma(vec3 c) { return dot(c, vec3(0.2126, 0.7152, 0.0722)); }

// The scene comes in linear light; every later step is meant for a finished picture.
vec3 picture(vec2 at) {
  vec3 light = ACESFilmicToneMapping(texture2D(tDiffuse, at).rgb);
  return sRGBTransferOETF(vec4(light, 1.0)).rgb;
}

float hash(vec2 q) {
  vec3 r = fract(q.xyx * 0.1031);
  r += dot(r, r.yzx + 33.33);
  return fract((r.x + r.y) * r.z);
}

void main() {
  vec3 c = picture(vUv);

  vec2 pixel = 1.0 / max(resolution, vec2(1.0));
  vec3 glow = vec3(0.0);
  for (int k = 0; k < 8; k++) {
    float angle = float(k) * 0.7853982 + 0.3926991;
    float reach = k < 4 ? 1.7 : 3.1;
    vec3 tap = picture(vUv + vec2(cos(angle), sin(angle)) * reach * pixel);
    float e = max(luma(tap) - bloomKnee, 0.0);
    glow += tap * (e * e / (e + 0.045));
  }
  c += glow / 8.0 * bloomAmount * vec3(1.01, 1.0, 0.995);

  c = mix(vec3(luma(c)), c, sat);
  c *= 1.0 + warmth * vec3(0.55, 0.35, 0.15);

  c = 0.5 + (0.94 * c + 0.055 - 0.5) * 0.93;
  vec3 over = max(c - 0.92, 0.0);
  c = min(c, 0.92) + over * 0.08 / (over + 0.30);

  vec2 v = 2.0 * vUv - 1.0;
  v.x *= resolution.x / max(resolution.y, 1.0) * 0.52;
  c *= mix(1.0 - vignette, 1.0, 1.0 - smoothstep(0.24, 1.30, length(v)));

  float leak = pow(smoothstep(0.55, 1.0, vUv.x) * smoothstep(0.58, 1.0, vUv.y), 1.55);
  c += vec3(0.94, 0.89, 0.84) * leak * leakStrength;

  vec2 g = vUv * resolution;
  float grain = 0.52 * hash(g + time * vec2(19.7, 7.3))
    + 0.28 * hash(0.5 * g + time * vec2(5.1, -11.9))
    + 0.20 * hash(1.7 * g + time * vec2(-3.3, 8.1)) - 0.5;
  float l = luma(c);
  float middle = smoothstep(0.08, 0.26, l) * (1.0 - smoothstep(0.82, 0.97, l));
  c += grain * grainAmount * (0.50 + 0.70 * middle);

  gl_FragColor = vec4(clamp(c, 0.0, 0.985), 1.0);
}`

/**
 * Builds new uniform objects on each call, because a ShaderMaterial keeps those it is given and
 * two passes must not share a size or time.
 */
export function filmPassShader(): {
  readonly uniforms: FilmPassUniforms
  readonly vertexShader: string
  readonly fragmentShader: string
} {
  return {
    uniforms: {
      tDiffuse: { value: null },
      resolution: { value: new Vector2(1, 1) },
      time: { value: 0 },
      grainAmount: { value: 0.04 },
      bloomAmount: { value: 0.28 },
      warmth: { value: 0.008 },
      sat: { value: 0.8 },
      leakStrength: { value: 0.035 },
      vignette: { value: 0.12 },
      bloomKnee: { value: 0.91 },
    },
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
  }
}
