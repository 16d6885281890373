/*
 * Keeps two sets of message ids, one for lines read in translation and one for requests under way.
 * toggle switches a translation that is there or requests one that is missing. The watcher on the
 * rows then drops ids that are no longer translatable and shows translations as they arrive.
 */
import { computed, shallowRef, watch } from 'vue'
import { useMe } from '@/core/root/session-lifecycle'
import type { MeetMessageRow } from '../data/meet-rows'
import { isTranslatable, usableTranslation } from './line-state'

/** Which lines are read in translation, and which are being translated. */
export function useStageTranslation(
  rows: () => readonly MeetMessageRow[],
  request: (messageId: string) => Promise<string>,
) {
  const { user } = useMe()
  const isAutomatic = computed(() => user.value?.autoTranslate === true)
  const shownIds = shallowRef<ReadonlySet<string>>(new Set())
  const pendingIds = shallowRef<ReadonlySet<string>>(new Set())

  // A new set each time, because a shallowRef reacts to replacement and not to a change inside the
  // set.
  const withId = (ids: ReadonlySet<string>, id: string) => new Set(ids).add(id)
  const without = (ids: ReadonlySet<string>, id: string) => new Set([...ids].filter((each) => each !== id))

  async function toggle(row: MeetMessageRow): Promise<void> {
    const id = row.messageId
    // A second tap during a request does nothing, so a line isn't requested twice.
    if (pendingIds.value.has(id)) return
    if (usableTranslation(row)) {
      shownIds.value = shownIds.value.has(id) ? without(shownIds.value, id) : withId(shownIds.value, id)
      return
    }
    if (!row.canRequestZhTranslation) return
    pendingIds.value = withId(pendingIds.value, id)
    const status = await request(id).catch(() => 'failed') // the line stays as it is and can be asked again
    if (status === 'ready') shownIds.value = withId(shownIds.value, id)
    // On 'pending' the id stays, and the watcher takes it out when the row brings its translation.
    if (status !== 'pending') pendingIds.value = without(pendingIds.value, id)
  }

  watch(rows, (now, before) => {
    const former = new Map(before.map((row) => [row.messageId, row]))
    const translatable = now.filter(isTranslatable)
    const known = new Set(translatable.map(({ messageId }) => messageId))
    const shown = new Set([...shownIds.value].filter((id) => known.has(id)))
    const pending = new Set([...pendingIds.value].filter((id) => known.has(id)))
    for (const row of translatable) {
      if (!usableTranslation(row)) continue
      const old = former.get(row.messageId)
      // A translation that was there before isn't shown again, so one that the reader has switched
      // off stays off.
      const isNew = !old || !usableTranslation(old)
      // The delete comes first, so that the id leaves pending in automatic mode too; its true
      // result shows a line that was asked for.
      if (pending.delete(row.messageId) || (isAutomatic.value && isNew)) shown.add(row.messageId)
    }
    shownIds.value = shown
    pendingIds.value = pending
  })
  watch(
    isAutomatic,
    (now) => {
      // Turning the setting off hides nothing; what is shown stays until it is toggled.
      if (!now) return
      const ready = rows().filter((row) => isTranslatable(row) && usableTranslation(row))
      shownIds.value = new Set([...shownIds.value, ...ready.map(({ messageId }) => messageId)])
    },
    { immediate: true },
  )

  return {
    toggle,
    isShown: ({ messageId }: MeetMessageRow): boolean => shownIds.value.has(messageId),
    isPending: ({ messageId }: MeetMessageRow): boolean => pendingIds.value.has(messageId),
    // A shown id whose translation is missing or says the same falls back to the line itself.
    textOf: (row: MeetMessageRow): string =>
      (shownIds.value.has(row.messageId) && usableTranslation(row)) || row.text,
  }
}
