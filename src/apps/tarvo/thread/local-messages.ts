/*
 * Pairs messages written here with the copies the server returns, and merges both into the rows of
 * a thread. Reconciling gives each local message its server id or drops an unconfirmed one that
 * has no copy; `threadRows` then uses those ids to join local and loaded messages. Edits and
 * deletions known here are laid over what was loaded. The functions leave the message lists they
 * are given unchanged and return new ones.
 */
import type { TarvoThreadMessage } from '../data/tarvo-records'

/** A message of the user's own, shown before the server's copy of it is known. */
export interface LocalThreadMessage {
  id: string
  /**
   * Empty until the send returns an id or a copy is matched.
   */
  serverId: string
  body: string
  createdAt: string
  /** What the thread held when it was written: none of these can be its copy. */
  seenIds: string[]
  clientEventId: string
  /** The send failed, but may have reached the server. */
  unconfirmed: boolean
  failText: string
}

export interface LocalEdit {
  body: string
  editedAt: string
}

export interface ThreadRow extends TarvoThreadMessage {
  serverId: string
  mine: boolean
  stamp: string
}

const CLOCK_SLACK_MS = 2000
const SAME_STAMP_MS = 5 * 60_000
/**
 * Starts with 日 because `getDay()` counts Sunday as 0.
 */
const WEEKDAYS = '日一二三四五六'

/**
 * Adds the id it returns to `used`, so that a later message with the same text must find another
 * copy. Returns an empty string when nothing matches.
 */
export function matchLocalThreadMessage(
  local: LocalThreadMessage,
  loaded: readonly TarvoThreadMessage[],
  used: Set<string>,
): string {
  if (local.serverId) {
    used.add(local.serverId)
    return local.serverId
  }
  const written = Date.parse(local.createdAt)
  // An unreadable time on either side compares as NaN and matches nothing.
  const copy = loaded.find(
    ({ id, sender, body, createdAt }) =>
      !used.has(id) &&
      !local.seenIds.includes(id) &&
      sender === 'buyer' &&
      body === local.body &&
      Date.parse(createdAt) >= written - CLOCK_SLACK_MS,
  )
  if (copy) used.add(copy.id)
  return copy?.id ?? ''
}

/** Finds the copies of what was sent, and takes back what never arrived. */
export function reconcileLocalThreadMessages(
  locals: readonly LocalThreadMessage[],
  loaded: readonly TarvoThreadMessage[],
): { kept: LocalThreadMessage[]; takenBack: LocalThreadMessage | null; hasConfirmed: boolean } {
  const used = new Set<string>()
  const kept: LocalThreadMessage[] = []
  let takenBack: LocalThreadMessage | null = null
  let hasConfirmed = false
  for (const local of locals) {
    const serverId = matchLocalThreadMessage(local, loaded, used)
    // A message without a copy that isn't marked unconfirmed may still be on its way, so it is
    // kept.
    if (local.unconfirmed && !serverId) {
      takenBack = local
      continue
    }
    hasConfirmed ||= local.unconfirmed
    kept.push({ ...local, serverId, unconfirmed: false })
  }
  return { kept, takenBack, hasConfirmed }
}

/** The thread as it is read: the server's order, own messages keep their row. */
export function threadRows(
  loaded: readonly TarvoThreadMessage[],
  locals: readonly LocalThreadMessage[],
  edits: Readonly<Record<string, LocalEdit>>,
  deletedIds: ReadonlySet<string>,
  now = new Date(),
): ThreadRow[] {
  // An edit counts as long as the loaded text differs from it. Once both agree, the server's edit
  // time is preferred and the local one only fills a gap.
  const settled = (serverId: string, body: string, editedAt?: string | null) => {
    const edit = edits[serverId]
    return edit && edit.body !== body ? edit : { body, editedAt: editedAt ?? edit?.editedAt ?? null }
  }
  const used = new Set<string>()
  const known = loaded
    .filter(({ id }) => !deletedIds.has(id))
    .map((message) => {
      const local = locals.find(({ serverId }) => serverId === message.id)
      if (local) used.add(local.id)
      // The order of the spreads matters: the local id and time come last and override the
      // server's, so a row keeps its key and time when its copy arrives. `serverId` still carries
      // the id for server calls.
      return {
        ...message,
        ...settled(message.id, message.body, message.editedAt),
        serverId: message.id,
        ...(local && { id: local.id, sender: 'buyer', createdAt: local.createdAt }),
      }
    })
  // Also holds messages whose server id is known but which the loaded list doesn't contain yet.
  const waiting = locals
    .filter(({ id }) => !used.has(id))
    .map(({ id, serverId, body, createdAt }) => ({
      id,
      serverId,
      sender: 'buyer',
      createdAt,
      read: false,
      ...settled(serverId, body),
    }))
  const all = [...known, ...waiting]
  return all.map((row, at) => ({
    ...row,
    mine: row.sender === 'buyer',
    stamp: timeStamp(row.createdAt, all[at - 1]?.createdAt, now),
  }))
}

const two = (value: number) => String(value).padStart(2, '0')

export function timeStamp(createdAt: string, before: string | undefined, now: Date): string {
  const time = new Date(createdAt)
  if (Number.isNaN(time.getTime())) return ''
  // Compares with the row just before, not with the last stamped one: rows at minutes 0, 4 and 8
  // share the first stamp. Without a row before, the difference is NaN, the test fails and a stamp
  // is shown.
  if (time.getTime() - Date.parse(before ?? '') < SAME_STAMP_MS) return ''
  const clock = `${two(time.getHours())}:${two(time.getMinutes())}`
  return time.toDateString() === now.toDateString()
    ? `星期${WEEKDAYS[time.getDay()]} ${clock}`
    : `${time.getMonth() + 1}月${time.getDate()}日 ${clock}`
}
