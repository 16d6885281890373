/*
 * Reduces the call state to one ring state and animates the ring's progress from 0 to 1. While
 * listening, feed() raises a target by text length and frames ease towards it; when the turn
 * passes to the character, change() closes the ring from wherever it stands. One animation frame
 * at a time drives both motions, and each new value goes to the draw callback. ringPath() supplies
 * the outline.
 */
import type { VoiceCallState } from '../../call/voice-call-state'

export type RingState = 'off' | 'listening' | 'thinking' | 'speaking' | 'pending'

/** What the ring around the character says of the talk. */
export function ringStateOf(state: VoiceCallState): RingState {
  const { phase, togetherOn, hangingUp, sessionState } = state
  if (phase !== 'live' || togetherOn || hangingUp) return 'off'
  // Tested before the pending flags, so speech shows even while a hold or ticket is still set.
  if (sessionState === 'speaking') return 'speaking'
  if (state.openingHoldActive || state.specialTicketPending) return 'pending'
  if (['thinking', 'interrupted', 'awaiting_reply'].includes(sessionState)) return 'thinking'
  return sessionState === 'listening' && state.micOn ? 'listening' : 'off'
}

const FULL_LENGTH = 38
const APPROACH = 0.22
const CLOSE_MS = 580

/** Draws the ring further the longer the user talks, and closes it when the character's turn comes. */
export class RingProgress {
  private state: RingState = 'off'
  private value = 0
  private longest = 0
  private closing: { from: number; since: number } | null = null
  private frame = 0

  constructor(private readonly draw: (progress: number) => void) {}

  /** What is heard of the user so far. */
  feed(text: string): void {
    // Recognised text can get shorter when it is revised; the ring keeps the longest length and
    // doesn't shrink.
    if (this.state !== 'listening' || text.length <= this.longest) return
    this.longest = text.length
    this.run()
  }

  change(next: RingState, partialText: string): void {
    const previous = this.state
    this.state = next
    if (next === previous) return
    if (next === 'pending') {
      // Halts the motion but keeps the drawn value, from which a later close starts.
      this.stop()
    } else if (next === 'off' || next === 'listening') {
      this.stop()
      this.longest = 0
      this.set(0)
      // Coming from thinking, the given text is not fed and the ring stays at 0 until feed() is
      // called. For "off", feed() itself returns early.
      if (previous !== 'thinking') this.feed(partialText)
    } else if (previous !== 'thinking' && previous !== 'speaking') {
      // Reached when neither thinking nor speaking came before, so going from one to the other
      // doesn't restart the closing.
      this.closing = { from: this.value, since: performance.now() }
      this.run()
    }
  }

  stop(): void {
    cancelAnimationFrame(this.frame)
    this.frame = 0
    this.closing = null
  }

  private run(): void {
    this.frame ||= requestAnimationFrame(this.step)
  }

  private set(value: number): void {
    this.value = value
    this.draw(value)
  }

  private step = (): void => {
    // Cleared first, because run() requests a new frame only when this is 0.
    this.frame = 0
    const isDone = this.closing ? this.close(this.closing) : this.approach()
    if (!isDone) this.run()
  }

  private approach(): boolean {
    const target = Math.min(1, this.longest / FULL_LENGTH)
    const isThere = target <= this.value + 0.001
    // Covers 22% of the remaining way per frame. For 19 characters the target is 0.5, and from 0
    // the value goes to 0.11, then 0.1958; within 0.001 it snaps to the target.
    this.set(isThere ? target : this.value + (target - this.value) * APPROACH)
    return isThere
  }

  private close({ from, since }: { from: number; since: number }): boolean {
    const passed = Math.min(1, (performance.now() - since) / CLOSE_MS)
    // Squaring makes the closing start slowly. From 0.4, after 290 of 580 ms, the value is 0.4 +
    // 0.6 × 0.25 = 0.55.
    this.set(from + (1 - from) * passed ** 2)
    if (passed >= 1) this.closing = null
    return passed >= 1
  }
}

/** A rounded outline that begins at the top, in the middle. */
export function ringPath(size: number, stroke: number, radius: string): string {
  const [near, far, middle] = [stroke / 2, size - stroke / 2, size / 2]
  // Caps the radius at half the side, so opposite corners can't overlap; unreadable text gives
  // square corners. Size 116 with stroke 6 runs from 3 to 113, so r is at most 55.
  const r = Math.min((far - near) / 2, Number.parseFloat(radius) || 0)
  const corner = (x: number, y: number) => `A ${r} ${r} 0 0 1 ${x} ${y}`
  return [
    `M ${middle} ${near} H ${far - r}`,
    corner(far, near + r),
    `V ${far - r}`,
    corner(far - r, far),
    `H ${near + r}`,
    corner(near, far - r),
    `V ${near + r}`,
    corner(near + r, near),
    'Z',
  ].join(' ')
}
