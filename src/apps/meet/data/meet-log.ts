/*
 * Writes log lines for developers, but only while a switch in local storage is set to '1'. The
 * switches are read at each call, so a change works without a restart. Composer and screen events
 * go to the console and the native log, commands to the console alone.
 */
import { LocalStorageAdapter } from '@/platform/storage'
import { postNativeLog } from '@/platform/native-log'
import type { MeetMessageRow } from './meet-rows'

const COMMAND_SWITCH = 'jm_command_debug'
const COMPOSER_SWITCH = 'jm_composer_log_v1'
const UI_SWITCH = 'jm_ui_log_v1'

type Fields = Record<string, string | number | boolean | null | undefined>

const storage = new LocalStorageAdapter()

function isOn(...switches: string[]): boolean {
  try {
    return switches.some((key) => storage.getItem(key) === '1')
  } catch {
    return false // no storage, no switch
  }
}

/**
 * Leaves 0 and false in the log, as they carry meaning there.
 */
const isGiven = (value: unknown): boolean => value !== undefined && value !== null && value !== ''

/** One line for a developer, here and on the phone. */
function write(tag: string, source: string, event: string, fields: Fields): void {
  const given = Object.entries(fields).filter(([, value]) => isGiven(value))
  console.info([tag, event, ...given.map(([name, value]) => `${name}=${value}`)].join(' '))
  // The fields are spread last, so one named `source`, `event` or `t` would replace the fixed
  // value.
  postNativeLog({ source, event, t: Date.now(), ...Object.fromEntries(given) })
}

export const isComposerLogEnabled = (): boolean => isOn(COMPOSER_SWITCH)

export function logComposerEvent(event: string, fields: Fields = {}): void {
  if (isComposerLogEnabled()) write('[jm-composer]', 'jm.composer', event, fields)
}

export function logJianmianUi(source: string, event: string, fields: Fields = {}): void {
  // The composer switch turns these on too, but not the other way round.
  if (isOn(UI_SWITCH, COMPOSER_SWITCH)) write(`[jm-ui] ${source}`, source, event, fields)
}

const summaryOf = (rows: readonly MeetMessageRow[]): string[] =>
  rows.map(
    ({ round, side, displayOrder, messageId }) => `${round}:${side}:${displayOrder}:${messageId.slice(0, 8)}`,
  )

/** How the lines of a command came into the window. */
export function logMeetCommand(event: string, fields: Record<string, unknown>): void {
  if (!isOn(COMMAND_SWITCH)) return
  // Any array is taken for message rows and shortened, so callers must not pass lists of another
  // kind.
  const shown = Object.entries(fields).map(([name, value]) => [
    name,
    Array.isArray(value) ? summaryOf(value as MeetMessageRow[]) : value,
  ])
  console.info('[jm:cmd]', event, Object.fromEntries(shown))
}
