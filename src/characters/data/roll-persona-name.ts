import { fetchRandomName } from '@/creator/data/random-name'
import { personaNameExclusions, personaNameGenderBucket, pickRandomPersonaName } from './persona-names'

/** So long does the dice roll, however fast the server is. */
const ROLL_MS = 520

/** Another name than the current one: the server's, or one of the phone's own. */
export async function rollPersonaName(gender: string, currentName: string): Promise<string> {
  const [name] = await Promise.all([
    fetchRandomName(personaNameGenderBucket(gender), personaNameExclusions(currentName)).catch(() => ''),
    new Promise((resolve) => setTimeout(resolve, ROLL_MS)),
  ])
  return name || pickRandomPersonaName(gender, currentName)
}
