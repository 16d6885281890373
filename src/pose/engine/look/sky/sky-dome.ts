import { BackSide, Color, type IUniform, Mesh, ShaderMaterial, SphereGeometry } from 'three'

const RADIUS = 20

const VERTEX = /* glsl */ `
varying vec3 vPlace;
void main() {
  vPlace = position;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`

/** Colours as uniforms of a sky's shader. */
export function colorUniforms(colors: Readonly<Record<string, number>>): Record<string, IUniform<Color>> {
  return Object.fromEntries(Object.entries(colors).map(([name, hex]) => [name, { value: new Color(hex) }]))
}

export type SkyDome = Mesh<SphereGeometry, ShaderMaterial>

/**
 * A sphere seen from inside. `sky` is the body of `vec4 sky(vec3 d, float h)`: the colour in the
 * direction `d`, whose height is `h`.
 */
export function createSkyDome(
  segments: readonly [number, number],
  uniforms: Record<string, IUniform>,
  sky: string,
  helpers = '',
): SkyDome {
  const declared = Object.entries(uniforms).map(
    ([name, { value }]) => `uniform ${value instanceof Color ? 'vec3' : 'float'} ${name};`,
  )
  const material = new ShaderMaterial({
    uniforms,
    vertexShader: VERTEX,
    fragmentShader: /* glsl */ `
varying vec3 vPlace;
${declared.join('\n')}${helpers}
vec4 sky(vec3 d, float h) {${sky}}
void main() {
  vec3 d = normalize(vPlace);
  gl_FragColor = sky(d, d.y);
  #include <colorspace_fragment>
}`,
    side: BackSide,
    depthWrite: false,
    fog: false,
    toneMapped: false,
  })
  const dome = new Mesh(new SphereGeometry(RADIUS, ...segments), material)
  dome.frustumCulled = false
  // Half faded it counts as transparent, and still belongs behind all else.
  dome.renderOrder = -10
  return dome
}
