/** After a pinch the browser may send a click that nobody made: only a whole new tap gives one again. */
export interface PhotoClickGuard {
  phase: 'idle' | 'armed' | 'pinching'
  tap: 'none' | 'down' | 'up'
}

export const IDLE_GUARD: PhotoClickGuard = { phase: 'idle', tap: 'none' }

export function guardTouches(guard: PhotoClickGuard, fingers: number, canPinch: boolean): PhotoClickGuard {
  if (fingers > 1) return canPinch ? { phase: 'pinching', tap: 'none' } : guard
  if (guard.phase === 'pinching') return fingers ? guard : { phase: 'armed', tap: 'none' }
  if (guard.phase === 'idle') return guard
  if (fingers) return { phase: 'armed', tap: 'down' }
  return guard.tap === 'down' ? { phase: 'armed', tap: 'up' } : guard
}

export function guardAllowsClick({ phase, tap }: PhotoClickGuard): boolean {
  return phase === 'idle' || (phase === 'armed' && tap === 'up')
}
