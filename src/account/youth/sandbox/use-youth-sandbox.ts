/*
 * Keeps the reader's way through the small desk as a stack of views, together with the open
 * thread, note and letter. Opening something sets its content first and then pushes the view; the
 * letter is the exception, as its text is loaded after the view has opened. Going back pops one
 * view and drops the content that belonged to it, and from the desk it calls leave.
 */
import { computed, ref, shallowRef } from 'vue'
import { YOUTH_SANDBOX_NOTES } from './notes'
import type {
  StorytellerId,
  YouthSandboxLetter,
  YouthSandboxNote,
  YouthSandboxStory,
  YouthSandboxStoryteller,
} from './sandbox-types'
import { YOUTH_SANDBOX_STORYTELLERS } from './storytellers'

export type YouthSandboxView =
  'desk' | 'contacts' | 'chat' | 'lesson' | 'mailbox' | 'note' | 'about' | 'letter'

export interface ThreadLine {
  id: string
  role: 'me' | 'them'
  text: string
}

const DEFAULT_GREETING = '今天想听哪一则？'

/** Where the reader is on the small desk, and what has been told so far. */
export function useYouthSandbox(leave: () => void) {
  // Never empty: back leaves instead of popping when only the desk remains.
  const views = ref<YouthSandboxView[]>(['desk'])
  const view = computed(() => views.value.at(-1) ?? 'desk')
  const storyteller = shallowRef<YouthSandboxStoryteller | null>(null)
  const note = shallowRef<YouthSandboxNote | null>(null)
  const thread = ref<ThreadLine[]>([])
  // Outlives the thread, so the list can still name the last story after going back.
  const lastHeard = ref<Partial<Record<StorytellerId, string>>>({})
  const letter = shallowRef<YouthSandboxLetter | null>(null)
  const isLetterMissing = ref(false)

  function open(next: YouthSandboxView): void {
    // A second tap on the way to the same view adds nothing, so one step back is enough.
    if (view.value !== next) views.value.push(next)
  }

  const say = (role: ThreadLine['role'], text: string) =>
    thread.value.push({ id: `m-${thread.value.length + 1}`, role, text })

  function openThread(id: StorytellerId): void {
    storyteller.value = YOUTH_SANDBOX_STORYTELLERS.find((each) => each.id === id) ?? null
    // Emptied before the greeting, which thus is m-1 again; ids stay unique because lines are only
    // appended.
    thread.value = []
    say('them', storyteller.value?.greeting ?? DEFAULT_GREETING)
    open('chat')
  }

  // Adds four lines, the title as the reader's words and the three bubbles as the answer. Telling
  // the same story twice adds them twice.
  function tell({ contactId, chipTitle, bubbles }: YouthSandboxStory): void {
    say('me', chipTitle)
    for (const line of bubbles) say('them', line)
    lastHeard.value[contactId] = chipTitle
  }

  function openNote(id: string): void {
    note.value = YOUTH_SANDBOX_NOTES.find((each) => each.id === id) ?? null
    open('note')
  }

  async function openLetter(): Promise<void> {
    open('letter')
    // Once loaded, the letter is kept. After a failure it is still null, so the next opening
    // clears the flag and tries again.
    if (letter.value) return
    isLetterMissing.value = false
    try {
      letter.value = (await import('./reviewer-letter')).OPPO_REVIEWER_LETTER
    } catch {
      isLetterMissing.value = true
    }
  }

  function back(): void {
    if (views.value.length === 1) return leave()
    const left = views.value.pop()
    if (left === 'chat') {
      storyteller.value = null
      thread.value = []
    }
    if (left === 'note') note.value = null
  }

  return {
    view,
    storyteller,
    note,
    thread,
    lastHeard,
    letter,
    isLetterMissing,
    open,
    openThread,
    tell,
    openNote,
    openLetter,
    back,
  }
}
