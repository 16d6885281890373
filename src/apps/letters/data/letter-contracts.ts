/*
 * Checks the server's answers before they are treated as typed records. Small predicates for
 * texts, times and lists are combined into one guard for each kind of answer, and LetterApi throws
 * when a guard says no. The guards test what later code depends on, such as ids, times, cursors
 * and revisions; a field not tested here may still be missing or malformed.
 */
import { isDictionary, isWholeNumber } from '@/platform/read-values'
import { MAILBOX_KEYS, type Letter, type LetterCountRow, type LetterPage } from './letter-records'
import type { LetterSurface, LetterThread } from './letter-records'

type Json = Record<string, unknown>

/**
 * Matches the limit that fetchLetters asks for; raising one alone would refuse full pages or leave
 * the bound too wide.
 */
const LIST_LIMIT = 50
const DIRECTIONS = ['npc_to_mask', 'mask_to_npc']

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''
/**
 * letterSortTime parses createdAt, and a NaN would never win the comparison by which the pager
 * picks its next letter.
 */
const isTime = (value: unknown): boolean => typeof value === 'string' && !Number.isNaN(Date.parse(value))
const isNone = (value: unknown): boolean => value === undefined || value === null

/**
 * An empty list passes.
 */
export const isListed = (value: unknown): value is Json[] => Array.isArray(value) && value.every(isDictionary)

const isLetters = (value: unknown): value is Letter[] =>
  isListed(value) &&
  value.length <= LIST_LIMIT &&
  value.every(({ letterPublicId, createdAt }) => isText(letterPublicId) && isTime(createdAt))

export function isLetterPage(answer: object, cursor: string | null): answer is LetterPage {
  const { letters, nextCursor } = answer as Json
  if (!isLetters(letters)) return false
  // The end must be an explicit null, since the pager stops on nothing else. A page that goes on
  // has to bring letters and a new cursor, or paging could run on without progress.
  return nextCursor === null || (isText(nextCursor) && nextCursor !== cursor && letters.length > 0)
}

export function isThread(answer: object): answer is LetterThread {
  const { letters, rootLetterPublicId } = answer as Json
  return isLetters(letters) && isText(rootLetterPublicId)
}

/** One row for each mailbox and direction. */
export function isCountRows(rows: unknown): rows is LetterCountRow[] {
  // Four mailboxes in two directions make 8 rows. With exactly 8 rows and all 8 pairs present, no
  // pair can appear twice.
  if (!isListed(rows) || rows.length !== MAILBOX_KEYS.length * DIRECTIONS.length) return false
  const places = new Set(
    rows.map(({ mailboxKey, direction }) => `${String(mailboxKey)} ${String(direction)}`),
  )
  const hasAll = MAILBOX_KEYS.every((key) =>
    DIRECTIONS.every((direction) => places.has(`${key} ${direction}`)),
  )
  return (
    hasAll &&
    rows.every(
      ({ count, unreadCount, nextDeliverAt }) =>
        isWholeNumber(count) &&
        (isNone(unreadCount) || isWholeNumber(unreadCount)) &&
        (isNone(nextDeliverAt) || isTime(nextDeliverAt)),
    )
  )
}

const isRevision = (value: unknown): boolean => isWholeNumber(value) && value >= 1
const isFirstVersion = (value: unknown): boolean => isDictionary(value) && value.version === 1

export function isSurfacePage(
  listed: unknown,
  nextCursor: unknown,
): listed is (LetterSurface & { key: string })[] {
  return (
    isListed(listed) &&
    (isNone(nextCursor) || typeof nextCursor === 'string') &&
    listed.every(({ custom, key, revision, appearance }) => {
      // Designed surfaces need a revision and a version 1 appearance; the others pass without
      // either.
      const isDesigned = custom === true || String(key).startsWith('design_')
      return !isDesigned || (isRevision(revision) && isFirstVersion(appearance))
    })
  )
}

export function isSavedSurface(answer: object, key?: string): answer is LetterSurface {
  const saved = answer as Json
  // When a surface is created there is no key to compare, so any non-empty one is accepted.
  const isIt = isText(saved.key) && (!key || saved.key === key)
  return isIt && saved.custom === true && isRevision(saved.revision) && isFirstVersion(saved.appearance)
}
