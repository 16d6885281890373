/*
 * Draws a scene in two steps: into an off-screen half-float target, then through a full-screen
 * quad whose shader grades that picture. The target follows the size of the drawing buffer, and
 * the quad, its camera and its uniforms serve every frame.
 */
import {
  type Camera,
  HalfFloatType,
  Mesh,
  OrthographicCamera,
  PlaneGeometry,
  Scene,
  ShaderMaterial,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import { filmPassShader } from './film-pass-shader'

export interface FilmPass {
  /** Draws the scene as on film. `time` in seconds moves the grain. */
  render(scene: Scene, camera: Camera, time: number, options?: { readonly freezeGrain?: boolean }): void
  dispose(): void
}

export function createFilmPass(renderer: WebGLRenderer): FilmPass {
  // Half floats keep the light above white, which tone mapping needs.
  const target = new WebGLRenderTarget(1, 1, { samples: 4, type: HalfFloatType, stencilBuffer: false })
  const shader = filmPassShader()
  // The spread hands over the same uniforms object, so what `render` writes to `shader` reaches
  // the material. Tone mapping is off here because the shader does its own.
  const material = new ShaderMaterial({ ...shader, toneMapped: false, depthTest: false, depthWrite: false })
  const plane = new Mesh(new PlaneGeometry(2, 2), material)
  plane.frustumCulled = false
  const screen = new Scene()
  screen.add(plane)
  const screenCamera = new OrthographicCamera(-1, 1, 1, -1, 0, 1)
  // Read once, so a changed setting reaches only passes created later.
  const isStill = prefersReducedMotion()
  const size = new Vector2()

  return {
    render(scene, camera, time, { freezeGrain = false } = {}) {
      renderer.getDrawingBufferSize(size).max(new Vector2(1, 1))
      if (target.width !== size.x || target.height !== size.y) target.setSize(size.x, size.y)
      const { uniforms } = shader
      uniforms.resolution.value.copy(size)
      const before = renderer.getRenderTarget()
      renderer.setRenderTarget(target)
      renderer.render(scene, camera)
      uniforms.tDiffuse.value = target.texture
      uniforms.time.value = isStill || freezeGrain ? 0 : time
      // The graded picture goes wherever the caller was drawing, be it the screen or another
      // target.
      renderer.setRenderTarget(before)
      renderer.render(screen, screenCamera)
    },
    dispose() {
      target.dispose()
      material.dispose()
      plane.geometry.dispose()
    },
  }
}
