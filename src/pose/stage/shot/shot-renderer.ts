import type { WebGLRenderer } from 'three'
import { qualityPreset } from '../../composer/quality/quality-profiles'
import { createFilmPass, type FilmPass } from '../../engine/look/renderer/film-pass'
import type { Stage } from '../stage'

export const SHOT = { width: 1080, height: 1920 }

/** Draws the shots: always as sharp, whatever the screen can do. */
export class ShotRenderer {
  private current: { readonly renderer: WebGLRenderer; readonly filmPass: FilmPass | null } | null = null

  constructor(private readonly stage: Stage) {}

  /** Made for the first shot, and anew when the phone took the drawing context away meanwhile. */
  get(): { readonly renderer: WebGLRenderer; readonly filmPass: FilmPass | null } {
    if (this.current?.renderer.getContext().isContextLost()) this.dispose()
    this.current ??= this.create()
    return this.current
  }

  dispose(): void {
    if (!this.current) return
    const { renderer, filmPass } = this.current
    this.current = null
    filmPass?.dispose()
    renderer.dispose()
    renderer.forceContextLoss()
  }

  private create() {
    const { createRenderer, theme } = this.stage
    const quality = qualityPreset('high')
    const renderer = createRenderer({ preserveDrawingBuffer: true, quality, theme })
    renderer.setDrawingBufferSize(SHOT.width, SHOT.height, 1)
    return { renderer, filmPass: theme === 'film' ? createFilmPass(renderer) : null }
  }
}
