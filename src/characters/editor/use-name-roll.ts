/*
 * Rolls a name for a persona and hands it to the form. `rolling` guards against a second roll and
 * can drive the button, while `running` holds the latest roll so that a save can wait for it.
 */
import { ref } from 'vue'
import { clampDisplayName } from '@/characters/data/profile-limits'
import { rollPersonaName } from '@/characters/data/roll-persona-name'

interface NameRollOptions {
  mayRoll: () => boolean
  gender: () => string
  name: () => string
  take: (name: string) => void
}

/** The dice beside a name. */
export function useNameRoll({ mayRoll, gender, name, take }: NameRollOptions) {
  const rolling = ref(false)
  let running = Promise.resolve()

  async function run(): Promise<void> {
    rolling.value = true
    try {
      const rolled = await rollPersonaName(gender(), name())
      // An empty result leaves the present name alone; another is cut to the display limit before
      // the form gets it.
      if (rolled) take(clampDisplayName(rolled))
    } finally {
      rolling.value = false
    }
  }

  function roll(): void {
    // `run` sets `rolling` before its first await, so a second call in the same tick is already
    // refused and can't replace the promise others wait for.
    if (!rolling.value && mayRoll()) running = run()
  }

  /** Settles when no name can arrive late any more. */
  const whenNameRollIdle = (): Promise<void> => running
  return { rolling, roll, whenNameRollIdle }
}
