import type { PerspectiveCamera } from 'three'
import type { Both } from '../engine/figures/person'
import type { HandsOf } from './pose-stage-api'

/** What `getState` tells of posing. */
export interface PosingReport {
  readonly userHandProps: Both<{ left: string | null; right: string | null }>
  readonly occupiedHands: HandsOf<string | null>
  readonly blockedHandProps: HandsOf<string | null>
  readonly userPropClips: readonly unknown[]
  readonly activeHandle: { readonly kind: string; readonly key: string } | null
  readonly activeDragType: string | null
}

/** What the stage asks of posing: presets, handles, free mode and hand props. */
export interface StagePosing {
  /** Lays a composed action anew for `stage.pose`'s heights; the orbit camera stays. */
  reapplyAction(): void
  /** Each frame, before the picture is drawn. */
  placeHandles(camera: PerspectiveCamera): void
  /** True when it took the press: the camera then doesn't turn. Only one pointer at a time comes here. */
  press(event: PointerEvent): boolean
  move(event: PointerEvent): void
  /** `isCancelled`: the phone took the gesture away, so it was no tap. */
  release(event: PointerEvent, isCancelled: boolean): void
  report(): PosingReport
}
