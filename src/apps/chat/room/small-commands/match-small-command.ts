/*
 * Finds the command a message stands for, in two passes over the command table. Exact and prefix
 * commands are tried first on the trimmed line, and only if none fits are phrases looked for
 * inside it. That is why 别说我饿了 is a topic to avoid and not an order for food.
 */
import { SMALL_COMMANDS, type SmallCommand } from './small-commands'

const MARKS = `[\\s。！？!?~～…、,，.·"'“”‘’「」『』【】（）()]+`
const EDGES = new RegExp(`^${MARKS}|${MARKS}$`, 'g')
const NEGATION_PREFIXES = ['不要再', '别再', '不要', '不是', '不用', '别', '甭', '勿']

/** The command that a text of the user's invokes, by its first line that says anything. */
export function matchSmallCommand(text: string): SmallCommand | null {
  const line = firstNonEmptyLine(text)
  const core = line.replace(EDGES, '')
  return (
    withLongestTrigger(({ match }, trigger) =>
      match === 'prefix' ? line.startsWith(trigger) : match === 'exact' && line === trigger,
    ) ??
    withLongestTrigger(
      ({ match }, trigger) =>
        match === 'includes' && core.includes(trigger) && !isTriggerNegated(core, trigger),
    )
  )
}

function withLongestTrigger(hits: (command: SmallCommand, trigger: string) => boolean): SmallCommand | null {
  let found: SmallCommand | null = null
  let length = 0
  for (const command of SMALL_COMMANDS) {
    for (const trigger of command.triggers) {
      // Only a strictly longer trigger replaces the one found, which lets the earlier command keep
      // a tie.
      if (trigger.length <= length || !hits(command, trigger)) continue
      found = command
      length = trigger.length
    }
  }
  return found
}

function firstNonEmptyLine(text: string): string {
  return (
    text
      .split(/\r?\n/)
      .map((line) => line.trim())
      .find(Boolean) ?? ''
  )
}

function isTriggerNegated(core: string, trigger: string): boolean {
  // Spaces before the trigger are ignored, so 不是 我饿了 counts as negated.
  const before = core.slice(0, core.indexOf(trigger)).trimEnd()
  return NEGATION_PREFIXES.some((negation) => before.endsWith(negation))
}
