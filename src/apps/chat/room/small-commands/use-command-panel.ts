/*
 * Holds the state of the command panel: which view is open, what stands in the two forms, and when
 * that is saved. Tapping a row opens a form, opens the voice choices or sends at once through the
 * room's sender. Form contents live in memory while the panel is used and are copied to storage
 * after a pause in typing, on going back, on reset and on unmounting. A form is emptied after
 * sending only if the sender reports success, so refused text stays put.
 */
import { computed, onBeforeUnmount, onMounted, reactive, ref, watch } from 'vue'
import { nativeAppVersionMeetsMinimum } from '@/platform/native-app-info'
import { LocalStorageAdapter } from '@/platform/storage'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { validateTopicTerm } from './forbidden-topics'
import { reminderCommandText, validateReminder } from './reminder-wording'
import {
  COMMAND_FORMS,
  emptyDraft,
  isMeaningfulDraft,
  smallCommandDrafts,
  type CommandForm,
} from './small-command-drafts'
import { FORBID_TOPIC, SMALL_COMMANDS, type SmallCommand } from './small-commands'

const SAVE_PAUSE_MS = 300
const UNSENT_TEXTS: Record<CommandForm, string> = {
  memory_suppression: '还有未发送的话题',
  remind_me: '还有未发送的提醒',
}
const VOICE_CHOICES = ['voice_request', 'voice_only', 'voice_restore']

/** How the room sends a command. False when the text wasn't sent, and stays where it is. */
export interface CommandSender {
  submit(text: string): boolean
  submitRemindMe(text: string): boolean
  submitTransferMe(): void
  submitVoiceCallRequest(): void
}

export interface CommandPanelOptions {
  conversationId: () => string
  sender: CommandSender
  dismissKeyboard(): void
  /** From the list there is only the way out. */
  leave(): void
}

const isForm = (view: string): view is CommandForm => COMMAND_FORMS.some((form) => form === view)

/** The list of the small commands, and the forms of those that need words. */
export function useCommandPanel({ conversationId, sender, dismissKeyboard, leave }: CommandPanelOptions) {
  const stored = smallCommandDrafts(new LocalStorageAdapter())
  const { alert } = useDialog()
  const view = ref<'list' | 'choice' | CommandForm>('list')
  const drafts = reactive({ memory_suppression: emptyDraft(), remind_me: emptyDraft() })
  let saving: ReturnType<typeof setTimeout> | undefined

  // The stored string may not parse; the Invalid Date is then refused by validateReminder as a
  // missing time.
  const plannedAt = computed(() => (drafts.remind_me.plannedAt ? new Date(drafts.remind_me.plannedAt) : null))
  const hasPendingContent = () => COMMAND_FORMS.some((form) => isMeaningfulDraft(drafts[form]))

  function saveNow(): void {
    clearTimeout(saving)
    for (const form of COMMAND_FORMS) {
      if (isMeaningfulDraft(drafts[form])) stored.write(conversationId(), form, drafts[form])
      else if (view.value === form) stored.clear(conversationId(), form)
    }
  }

  // Vue watches the reactive drafts deeply, so each edit restarts the pause. In the list a pending
  // save is only cancelled.
  watch([view, drafts], () => {
    clearTimeout(saving)
    if (isForm(view.value) && hasPendingContent()) saving = setTimeout(saveNow, SAVE_PAUSE_MS)
  })

  /** What was left unsent, unless something is being written. */
  function restore(form: CommandForm): boolean {
    // What is already in memory wins over storage, which may lag behind by the pause.
    const draft = isMeaningfulDraft(drafts[form]) ? drafts[form] : stored.read(conversationId(), form)
    if (draft) drafts[form] = draft
    return draft !== null
  }

  function openForm(form: CommandForm): void {
    restore(form)
    view.value = form
  }

  function open({ id, panelKind, sendBody }: SmallCommand): void {
    if (isForm(id)) openForm(id)
    else if (panelKind === 'choice' && view.value === 'list') view.value = 'choice'
    else if (id === 'transfer_me') sender.submitTransferMe()
    else if (id === 'voice_call_request') sender.submitVoiceCallRequest()
    else if (sendBody) sender.submit(sendBody)
  }

  function finish(form: CommandForm): void {
    // Storage and memory are both emptied. The change also triggers the watcher, which cancels a
    // save still waiting to write the old text.
    stored.clear(conversationId(), form)
    drafts[form] = emptyDraft()
    view.value = 'list'
  }

  function sendTopic(): void {
    const topic = validateTopicTerm(drafts.memory_suppression.text)
    if (!topic.ok) return showCwGlobalToast(topic.errorText)
    dismissKeyboard()
    // The prefix is itself a trigger of memory_suppression, so the sent text is recognised as that
    // command on confirmation.
    if (sender.submit(FORBID_TOPIC + topic.term)) finish('memory_suppression')
  }

  function sendReminder(): void {
    const { text, repeat } = drafts.remind_me
    const reminder = validateReminder({ at: plannedAt.value, text })
    if (!reminder.ok) return showCwGlobalToast(reminder.errorText)
    dismissKeyboard()
    // The current time decides between 今天, 明天 and a date in the sentence.
    const sentence = reminderCommandText(reminder.at, reminder.text, new Date(), repeat)
    if (sender.submitRemindMe(sentence)) finish('remind_me')
  }

  function back(): void {
    if (view.value === 'list') return leave()
    // Saved before the view changes, because saveNow clears an emptied form only while it is the
    // open one.
    saveNow()
    view.value = 'list'
  }

  const isOffered = ({ id, showInList }: SmallCommand): boolean =>
    showInList !== false && (id !== 'tarvo_takeout' || nativeAppVersionMeetsMinimum.value !== false)

  const copyOf = ({ id, listCopy }: SmallCommand): string =>
    isForm(id) && (isMeaningfulDraft(drafts[id]) || stored.read(conversationId(), id))
      ? UNSENT_TEXTS[id]
      : listCopy

  const rows = computed(() => {
    const isChoice = view.value === 'choice'
    return SMALL_COMMANDS.filter((command) =>
      isChoice ? VOICE_CHOICES.includes(command.id) : isOffered(command),
    ).map((command) => ({
      command,
      title: isChoice && command.id === 'voice_request' ? '发一条语音' : command.title,
      copy: copyOf(command),
    }))
  })

  onMounted(async () => {
    // Only an unsent topic opens its form straight away; a reminder is just mentioned in its row.
    if (restore('memory_suppression')) view.value = 'memory_suppression'
    if (stored.isIntroSeen()) return
    await alert({ title: '小指令可以引导角色的行为。', confirmText: '知道了' })
    // Marked after the dialog is closed, so an intro that was never answered comes again.
    stored.markIntroSeen()
  })
  onBeforeUnmount(() => (hasPendingContent() ? saveNow() : clearTimeout(saving)))

  return {
    view,
    drafts,
    plannedAt,
    rows,
    open,
    back,
    canSend: computed(() =>
      view.value === 'remind_me'
        ? validateReminder({ at: plannedAt.value, text: drafts.remind_me.text }).ok
        : drafts.memory_suppression.text.trim() !== '',
    ),
    // Validates again, as canSend asks a topic only for some text: 工作 考试 can be sent off but gets
    // a toast.
    send: (): void => (view.value === 'remind_me' ? sendReminder() : sendTopic()),
    /** For the room, when the panel closes. */
    handle: {
      hasPendingContent,
      flushDraftNow: saveNow,
      dismissKeyboard,
      reset(): void {
        dismissKeyboard()
        // Has to run before the forms are emptied, or there would be nothing left to save.
        saveNow()
        for (const form of COMMAND_FORMS) drafts[form] = emptyDraft()
        view.value = 'list'
      },
    },
  }
}
