/*
 * Types a sample into a field by writing a longer beginning of it at each step. Each run takes the
 * next sample in the list and starts over at its end. `typed` keeps what the last run left, which
 * is how the next one tells a ready text from the user's own. `isTyping` keeps runs from
 * overlapping, and the loop stops when the scope is gone.
 */
import { onScopeDispose, ref } from 'vue'
import { randomUnit } from '../../data/random-pickers'
import { useWaits } from '../use-waits'

const THINKING_MS = 320
const SPIN_MS = 600
const WHOLE_MS = 900
const LEAST_STEP_MS = 14
const FIRST_TURNS = 3

interface TypingParts {
  text: () => string
  write: (text: string) => void
  samples: () => readonly string[]
  maxLength: () => number
}

/** Types ready texts into a field, letter by letter, another one each time. */
export function useSampleTyping({ text, write, samples, maxLength }: TypingParts) {
  const { wait } = useWaits()
  const isTyping = ref(false)
  const isSpinning = ref(false)
  /** What the last typing left; as long as it stands, the next one takes its place. */
  const typed = ref('')
  let turn = Math.floor(randomUnit() * FIRST_TURNS)
  let isGone = false
  onScopeDispose(() => (isGone = true))

  async function spin(): Promise<void> {
    isSpinning.value = true
    await wait(SPIN_MS)
    isSpinning.value = false
  }

  async function typeSample(): Promise<void> {
    const list = samples()
    if (!list.length || isTyping.value) return
    const sample = list[turn % list.length]!
    turn += 1
    // Only an exact match with the last result is replaced. If the user has changed a single
    // letter, the text is kept and the sample goes on the line below.
    const keepsText = text().trim() !== '' && text() !== typed.value
    const before = keepsText ? `${text().trimEnd()}\n` : ''
    isTyping.value = true
    if (!keepsText) void spin()
    await wait(THINKING_MS)
    let written = ''
    for (let end = 1; end <= sample.length && !isGone; end += 1) {
      // The limit covers the kept text too: with a limit of 10 and 8 characters before, line break
      // included, two letters of the sample fit.
      written = (before + sample.slice(0, end)).slice(0, maxLength())
      write(written)
      if (written.length >= maxLength()) break
      // Spreads the typing over about 900 ms: 30 letters get 30 ms each. 100 letters would get 9
      // ms, so the least step of 14 ms applies and the whole takes longer.
      if (end < sample.length) await wait(Math.max(LEAST_STEP_MS, WHOLE_MS / sample.length))
    }
    typed.value = written
    isTyping.value = false
  }

  return { isTyping, isSpinning, typed, typeSample }
}
