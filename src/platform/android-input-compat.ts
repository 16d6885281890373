/*
 * Reads and changes a keyboard switch that a native Android plugin offers. Both ways first check
 * that the plugin is there and then race its answer against a time limit. Reading turns every
 * failure into `unsupported`; changing passes a failure on, unless it says that the method isn't
 * implemented.
 */
import { detectPlatformRuntime, getPlugin, isPluginAvailable } from './bridge'

export interface InputCompatStatus {
  enabled: boolean | 'unsupported'
  /** The phone also keeps a chosen word from arriving twice. */
  duplicateCommitGuard: boolean
}

interface InputCompatAnswer {
  enabled?: unknown
  duplicateCommitGuard?: unknown
}

interface InputCompatPlugin {
  getEnabled(): Promise<InputCompatAnswer>
  setEnabled(options: { enabled: boolean }): Promise<InputCompatAnswer>
}

const ANSWER_MS = 400
const UNSUPPORTED: InputCompatStatus = { enabled: 'unsupported', duplicateCommitGuard: false }

/** Some keyboards of Android phones lose or double what they write into a web view; the phone can help. */
export async function getInputCompatStatus(): Promise<InputCompatStatus> {
  if (!isSupported()) return UNSUPPORTED
  try {
    const { enabled, duplicateCommitGuard } = await answerInTime(inputCompat().getEnabled())
    if (typeof enabled !== 'boolean') return UNSUPPORTED
    // Only a literal `true` counts as a guard, so a phone that leaves the field out gets `false`.
    return { enabled, duplicateCommitGuard: duplicateCommitGuard === true }
  } catch {
    return UNSUPPORTED
  }
}

export async function isInputCompatEnabled(): Promise<InputCompatStatus['enabled']> {
  return (await getInputCompatStatus()).enabled
}

/** Fails when the phone fails or doesn't answer; phones that don't know the switch are `unsupported`. */
export async function setInputCompatEnabled(enabled: boolean): Promise<'ok' | 'unsupported'> {
  if (!isSupported()) return 'unsupported'
  try {
    const answer = await answerInTime(inputCompat().setEnabled({ enabled }))
    // The phone must repeat the wanted value: asked for `true`, an answer of `false` or none at
    // all gives `unsupported`.
    return answer.enabled === enabled ? 'ok' : 'unsupported'
  } catch (error) {
    // The timeout's message doesn't match this pattern, so a phone that stays silent ends in the
    // `throw` below.
    if (/not implemented|unimplemented/i.test(describe(error))) return 'unsupported'
    throw error
  }
}

export function inputCompatHintText(duplicateCommitGuard: boolean): string {
  return duplicateCommitGuard ? '字上不去，或选词多出一遍时，建议打开' : '键盘输入无内容时，建议打开'
}

function isSupported(): boolean {
  const { nativeShell, platform } = detectPlatformRuntime()
  return nativeShell && platform === 'android' && isPluginAvailable('InputCompat')
}

function inputCompat(): InputCompatPlugin {
  return getPlugin<InputCompatPlugin>('InputCompat')
}

function answerInTime(answer: Promise<InputCompatAnswer>): Promise<InputCompatAnswer> {
  let timer: ReturnType<typeof setTimeout>
  // The executor runs at once, so `timer` is set before `finally` can clear it. The race doesn't
  // cancel the plugin's call; a later answer is just ignored.
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('android_input_compat_timeout')), ANSWER_MS)
  })
  return Promise.race([answer, tooLate]).finally(() => clearTimeout(timer))
}

function describe(error: unknown): string {
  // `Object()` turns null and undefined into an empty object, so even such a rejection can be
  // taken apart.
  const { name = '', message = '' } = Object(error) as { name?: unknown; message?: unknown }
  return `${String(name)} ${String(message)}`
}
