/*
 * Draws a flat disc whose shader makes it brightest in the middle and clear at the rim. The colour
 * and strength are uniforms, so a caller can change the light later without a new material.
 */
import { CircleGeometry, Color, Mesh, ShaderMaterial } from 'three'

/**
 * The fade in the shader starts at half of this, 3.25, and reaches 0 at the rim. At distance 2
 * just the exponential counts, and about 0.38 of the strength is left.
 */
const RADIUS = 6.5

export type LightPool = Mesh<CircleGeometry, ShaderMaterial>

/** Light on the floor around the couple. It ends before the horizon, so that none can be seen. */
export function createLightPool(segments: number, color: Color, strength: number): LightPool {
  // The uniform holds the given Color itself, not a copy, so later changes to either show in both.
  const material = new ShaderMaterial({
    uniforms: { uColor: { value: color }, uStrength: { value: strength } },
    vertexShader: /* glsl */ `
varying vec2 vPlace;
void main() {
  vPlace = position.xy;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`,
    fragmentShader: /* glsl */ `
uniform vec3 uColor;
uniform float uStrength;
varying vec2 vPlace;
void main() {
  float away = length(vPlace);
  float light = exp(-0.24 * away * away) * (1.0 - smoothstep(0.5, 1.0, away / ${RADIUS.toFixed(1)}));
  gl_FragColor = vec4(uColor, uStrength * light);
  #include <colorspace_fragment>
}`,
    transparent: true,
    depthWrite: false,
    toneMapped: false,
  })
  const pool = new Mesh(new CircleGeometry(RADIUS, segments), material)
  pool.rotation.x = -Math.PI / 2
  pool.renderOrder = -2
  return pool
}
