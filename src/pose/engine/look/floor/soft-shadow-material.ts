/*
 * Builds a shadow material and swaps its mask function for one that averages 18 samples around
 * each point. The vertex shader hands over the place on the floor, from which the mask takes both
 * its blur and its strength. Points beyond the shadow map, or builds without a directional PCF
 * shadow, count as fully lit.
 */
import { ShadowMaterial } from 'three'

/** Only the key light casts, and its map spans about four metres. */
const SOFT_MASK = /* glsl */ `
varying vec2 vFloor;
float getShadowMask() {
  #if defined( USE_SHADOWMAP ) && defined( SHADOWMAP_TYPE_PCF ) && NUM_DIR_LIGHT_SHADOWS > 0
    vec3 place = vDirectionalShadowCoord[ 0 ].xyz / vDirectionalShadowCoord[ 0 ].w;
    place.z += directionalLightShadows[ 0 ].shadowBias;
    if ( any( lessThan( place.xy, vec2( 0.0 ) ) ) || any( greaterThan( place, vec3( 1.0 ) ) ) ) return 1.0;
    float away = length( vFloor );
    float blur = mix( 0.0025, 0.013, smoothstep( 0.1, 1.7, away ) );
    float turn = interleavedGradientNoise( gl_FragCoord.xy ) * PI2;
    float light = 0.0;
    for ( int i = 0; i < 18; i ++ ) {
      light += texture( directionalShadowMap[ 0 ], vec3( place.xy + vogelDiskSample( i, 18, turn ) * blur, place.z ) );
    }
    return mix( 1.0, light / 18.0, 1.0 - 0.55 * smoothstep( 0.5, 2.4, away ) );
  #else
    return 1.0;
  #endif
}`

/** A floor that shows nothing but shadows, which grow softer and lighter away from the couple. */
export function createSoftShadowMaterial(color: number, opacity: number): ShadowMaterial {
  const material = new ShadowMaterial({ color, opacity })
  material.depthWrite = false
  material.toneMapped = false
  material.fog = false
  // Both replacements depend on the exact text of three's shader. Where a string isn't found,
  // replace changes nothing and raises no error.
  material.onBeforeCompile = (shader) => {
    // The place is taken before the mesh's own turn and shift, so distances count from the middle
    // of its geometry.
    shader.vertexShader = shader.vertexShader.replace(
      'void main() {',
      'varying vec2 vFloor;\nvoid main() {\n  vFloor = position.xy;',
    )
    // The blur radius grows from 0.0025 to 0.013 of the map between distances 0.1 and 1.7. From
    // 2.4 on, shadows keep 0.45 of their strength: with half the samples dark, the mask is 0.775
    // instead of 0.5.
    shader.fragmentShader = shader.fragmentShader.replace('#include <shadowmask_pars_fragment>', SOFT_MASK)
  }
  return material
}
