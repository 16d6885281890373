/*
 * Decides which actions a long-pressed line offers and carries them out, including editing in
 * place. `open` stores the press, the menu is computed from it, and `choose` clears it and passes
 * it to the handler for the chosen key. Changes to the record go through `whileBusy`, which blocks
 * a second one and reports failures. Handlers for retry, delete and edit check again, because the
 * meeting can change while the menu is open.
 */
import { computed, nextTick, onBeforeUnmount, ref, shallowRef } from 'vue'
import { gateOutgoingText } from '@/account/data/crisis-gate'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { useJianmian } from '@/core/root/use-jianmian'
import { copyTextToClipboard } from '@/platform/copy-text-to-clipboard'
import type { CwContextMenuAction } from '@/ui/components/use-context-menu'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { meetErrorText } from '../data/meet-context'
import type { MeetMessageRow } from '../data/meet-rows'
import { isGatedRow } from '../stage/line-state'
import { isMeetVoicePlaying, stopMeetVoicePlayback } from '../stage/meet-voice-playback'
import type { MessageLongPress } from '../stage/JianmianSessionStage.vue'
import { useMeetMessageCollect } from './use-meet-message-collect'

export interface MessageMenuOptions {
  shownRows: () => readonly MeetMessageRow[]
  isLive: () => boolean
  /** The meeting is there to be changed, running or over. */
  isRecordCapable: () => boolean
  checkOrNotice(text: string): boolean
  clearNotice(): void
  revoice(row: MeetMessageRow): Promise<void>
}

/** What can be done with a line that was pressed long. */
export function useMessageMenu(options: MessageMenuOptions) {
  const { isLive, isRecordCapable } = options
  const { state, actions } = useJianmian()
  const { confirmDanger } = useDialog()
  // The menu is open exactly while this holds a press.
  const press = shallowRef<MessageLongPress | null>(null)
  const isBusy = ref(false)
  const isDeleting = ref(false)
  const editedId = ref('')
  const editedText = ref('')
  const editField = shallowRef<HTMLTextAreaElement | null>(null)
  let focusFrame = 0

  const collecting = useMeetMessageCollect(
    () => state.value.messages,
    () => press.value?.translationPending ?? false,
  )

  // Rows with a negative round can be neither edited nor deleted. Editing also needs a running
  // meeting, whereas deleting works after its end.
  const canEdit = ({ round }: MeetMessageRow): boolean => isLive() && round >= 0
  const canDelete = ({ round }: MeetMessageRow): boolean => isRecordCapable() && round >= 0
  const canRevoice = (row: MeetMessageRow): boolean =>
    canEdit(row) && row.side === 'character' && row.text.trim() !== '' && !isGatedRow(row)
  // Only rows of the latest round that somebody other than the user spoke in qualify. With such
  // rows in rounds 3 and 4, only those of round 4 do. Narration counts towards the latest round as
  // well.
  const canRetry = (row: MeetMessageRow): boolean => {
    const told = options.shownRows().filter(({ side }) => side !== 'user')
    return canEdit(row) && row.side !== 'user' && row.round === Math.max(...told.map(({ round }) => round))
  }

  // Takes the press as an argument because `open` asks for the actions before storing it.
  function actionsFor({ message, copyText, translationPending }: MessageLongPress): CwContextMenuAction[] {
    const disabled = isBusy.value
    const retryDisabled = disabled || state.value.waitingForNpc
    // The order here is the order in the menu. A false first entry leaves the action out;
    // `disabled` keeps it visible but greyed.
    const rows: [isShown: boolean, action: CwContextMenuAction][] = [
      [copyText.trim() !== '', { key: 'copy', label: '复制', icon: 'copy', disabled }],
      [
        collecting.isCollectable(message, translationPending),
        { key: 'collect', label: '收藏', icon: 'notebook', disabled },
      ],
      [canEdit(message), { key: 'edit', label: '编辑', icon: 'pencil-simple', disabled }],
      [
        canRetry(message),
        { key: 'retry', label: '重试本轮', icon: 'arrow-clockwise', disabled: retryDisabled },
      ],
      [canRevoice(message), { key: 'revoice', label: '重新朗读', icon: 'speaker-high', disabled }],
      [canDelete(message), { key: 'delete', label: '删除', icon: 'trash', danger: true, disabled }],
    ]
    return rows.flatMap(([isShown, action]) => (isShown ? [action] : []))
  }
  const menuActions = computed(() => (press.value ? actionsFor(press.value) : []))

  function open(pressed: MessageLongPress): void {
    const { message } = pressed
    const hasMenu = message.messageId && message.side !== 'narration' && !isGatedRow(message)
    // A press that would lead to an empty menu is ignored.
    if (!isBusy.value && hasMenu && actionsFor(pressed).length) press.value = pressed
  }

  // Resolves to whether the work succeeded and never rejects for a failure of `work`; that one
  // becomes a toast. `isBusy` is already false again when the caller goes on.
  async function whileBusy(work: () => Promise<unknown>, fail: (error: unknown) => string): Promise<boolean> {
    isBusy.value = true
    try {
      await work()
      return true
    } catch (error) {
      showCwGlobalToast(fail(error))
      return false
    } finally {
      isBusy.value = false
    }
  }

  async function copy({ copyText }: MessageLongPress): Promise<void> {
    showCwGlobalToast((await copyTextToClipboard(copyText)) ? '复制成功' : '复制失败')
  }

  async function retry({ message }: MessageLongPress): Promise<void> {
    if (isBusy.value || !canRetry(message)) return
    const question = { title: '重新生成这一轮？', confirmText: '重试', cancelText: '取消' }
    // The question is asked before `isBusy` is set, so thinking it over doesn't block other
    // actions.
    if (await confirmDanger(question)) await whileBusy(() => actions.retryLastRound(), meetErrorText)
  }

  async function remove({ message }: MessageLongPress): Promise<void> {
    if (isBusy.value || isDeleting.value || !canDelete(message)) return
    const question = { title: '删除这条消息？', confirmText: '删除', cancelText: '取消' }
    if (!(await confirmDanger(question))) return
    // Set in addition to `isBusy`, so a deletion can be told apart from other work.
    isDeleting.value = true
    await whileBusy(
      () => actions.deleteMessage(message.messageId),
      () => '删除失败，请重试',
    )
    isDeleting.value = false
  }

  function edit({ message }: MessageLongPress): void {
    if (!canEdit(message)) return
    editedId.value = message.messageId
    editedText.value = message.text
    // The field appears only after `editedId` is rendered, so the focus waits for that and two
    // more frames. `focusFrame` holds the frame that is due, which lets closing or unmounting
    // cancel it.
    void nextTick(() => {
      focusFrame = requestAnimationFrame(() => {
        focusFrame = requestAnimationFrame(() => {
          editField.value?.focus({ preventScroll: true })
          // An empty selection at the end puts the cursor behind the last character.
          editField.value?.setSelectionRange(editedText.value.length, editedText.value.length)
        })
      })
    })
  }

  function closeEdit(): void {
    // While a save runs the editor stays open, so a failed save doesn't lose the text.
    if (isBusy.value) return
    cancelAnimationFrame(focusFrame)
    editedId.value = ''
    options.clearNotice()
  }

  async function saveText(id: string, text: string): Promise<void> {
    // The voice being played belongs to the old text.
    if (isMeetVoicePlaying(id)) stopMeetVoicePlayback()
    // `closeEdit` refuses while busy, so it has to come after `whileBusy` has finished. On failure
    // the editor stays open with the text.
    if (await whileBusy(() => actions.editMessage(id, text), meetErrorText)) closeEdit()
  }

  function saveEdit(): void {
    const id = editedId.value
    const text = editedText.value.trim()
    if (!id || !text || isBusy.value) return
    // Id and text are fixed here; a save that runs later doesn't depend on what the field holds by
    // then.
    const save = () => saveText(id, text)
    const answer = gateOutgoingText(text, save, () => options.checkOrNotice(text))
    // Only `proceed` saves from here, and only `blocked` shows the toast; other answers leave the
    // editor as it is.
    if (answer === 'blocked') showCwGlobalToast(SEND_BLOCKED_MESSAGE)
    else if (answer === 'proceed') void save()
  }

  const handlers: Record<string, (pressed: MessageLongPress) => unknown> = {
    copy,
    edit,
    retry,
    delete: remove,
    collect: ({ message }) => collecting.collect(message.messageId),
    revoice: ({ message }) => options.revoice(message),
  }

  function choose(key: string): void {
    const pressed = press.value
    // Clearing closes the menu before the handler runs, so a confirmation doesn't appear on top of
    // it. A key without a handler just closes it.
    press.value = null
    if (pressed) void handlers[key]?.(pressed)
  }

  // Otherwise a pending frame would still try to focus after the component is gone.
  onBeforeUnmount(() => cancelAnimationFrame(focusFrame))

  return {
    collecting,
    isOpen: computed(() => press.value !== null),
    menuActions,
    open,
    close: () => void (press.value = null),
    choose,
    isBusy,
    isDeleting,
    edit: { id: editedId, text: editedText, field: editField, close: closeEdit, save: saveEdit },
  }
}

export type MessageMenu = ReturnType<typeof useMessageMenu>
