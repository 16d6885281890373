/*
 * Keeps the Chinese texts for a post and its comments, and decides for each id whether the text or
 * the original body is displayed. Texts arrive in two ways: `know` takes those that came with the
 * content, and `take` those answered, polled or pushed after a request. Three reactive collections
 * keyed by id hold what is known, what is displayed and what is awaited, so a template that reads
 * them follows along. `know` has to see the body as well, because a changed body makes the old
 * text worthless.
 */
import { onScopeDispose, reactive, watch } from 'vue'
import { useFriendcircle } from '@/core/root/use-friendcircle'
import { meUser } from '@/platform/me-record'

type Kind = 'post' | 'comment'

interface Translatable {
  kind: Kind
  id: string
  body: string
  canRequest?: boolean
}

const CHECK_MS = 2500

/** The Chinese texts of one post and of what is said below it. */
export function usePostTranslations(postId: string) {
  const { api, chineseCompanionVersion, chineseCompanionUpdate } = useFriendcircle()
  const texts = reactive(new Map<string, string>())
  const shown = reactive(new Set<string>())
  const pending = reactive(new Set<string>())
  // The last body seen for an id. It is a plain map because `know` alone reads it, to notice an
  // edit.
  const bodies = new Map<string, string>()
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const isAutomatic = () => meUser.value?.autoTranslate === true

  /**
   * One that came with the content shows by itself only where the user wants that. An edited text has lost the one
   * that it had.
   */
  function know(id: string, body: string, text: string | null | undefined): void {
    if (bodies.has(id) && bodies.get(id) !== body) {
      texts.delete(id)
      shown.delete(id)
    }
    bodies.set(id, body)
    const words = text?.trim()
    if (!words) return
    const isNew = !texts.has(id)
    texts.set(id, words)
    if (isNew && isAutomatic()) shown.add(id)
  }

  /** One that the user or the server asked for. */
  function take(id: string, text: string): void {
    // `pending.delete` is true when this user was waiting, so the text opens. A pushed text for an
    // id that already has one replaces it but leaves it open or closed as it was.
    if (pending.delete(id) || !texts.has(id)) shown.add(id)
    texts.set(id, text.trim())
  }

  // A text equal to the trimmed body counts as none: for the body " ok " and the text "ok" the
  // result is empty, and `isShown` is false even if the id is in `shown`.
  const translationOf = ({ id, body }: Pick<Translatable, 'id' | 'body'>): string => {
    const text = texts.get(id) ?? ''
    return text === body.trim() ? '' : text
  }
  const isShown = (item: Pick<Translatable, 'id' | 'body'>) => shown.has(item.id) && !!translationOf(item)

  async function request({ kind, id }: Translatable): Promise<void> {
    pending.add(id)
    try {
      const answer = await api.requestChineseCompanion(kind, id)
      // Returning here skips the delete at the end, so the id stays pending until the timer has
      // had its answer.
      if (answer.status === 'pending') return checkLater(kind, id)
      if (answer.status === 'ready' && answer.zhTranslation) take(id, answer.zhTranslation)
    } catch {
      // The button is there for another try.
    }
    pending.delete(id)
  }

  // Asks one more time after the delay and then gives up: a failed or still unfinished answer just
  // ends the waiting, and the user may ask again.
  function checkLater(kind: Kind, id: string): void {
    const timer = setTimeout(async () => {
      timers.delete(timer)
      const answer = await api.getChineseCompanionStatus(kind, id).catch(() => null)
      if (answer?.status === 'ready' && answer.zhTranslation) take(id, answer.zhTranslation)
      pending.delete(id)
    }, CHECK_MS)
    timers.add(timer)
  }

  // Ignored while a request runs, so a second tap sends nothing. Without a text it asks for one,
  // if the item allows it; with one it flips between open and closed.
  function toggle(item: Translatable): void {
    const { id } = item
    if (pending.has(id)) return
    if (!translationOf(item)) {
      if (item.canRequest) void request(item)
    } else if (!shown.delete(id)) {
      shown.add(id)
    }
  }

  watch(chineseCompanionVersion, () => {
    const update = chineseCompanionUpdate.value
    if (update?.postId !== postId) return
    take(update.entityType === 'post' ? postId : update.entityId, update.zhTranslation)
  })
  // Turning the setting on opens the texts already here; turning it off closes none.
  watch(isAutomatic, (automatic) => {
    if (automatic) for (const id of texts.keys()) shown.add(id)
  })
  onScopeDispose(() => timers.forEach(clearTimeout))

  return {
    know,
    toggle,
    translationOf,
    isShown,
    isPending: (id: string) => pending.has(id),
    textOf: (item: Pick<Translatable, 'id' | 'body'>) => (isShown(item) ? translationOf(item) : item.body),
  }
}

export type PostTranslations = ReturnType<typeof usePostTranslations>
