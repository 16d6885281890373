/*
 * Shows one dialog at a time for the whole app and gives each caller a promise for its answer. A
 * request opens at once if nothing is open and otherwise waits in a queue. Answering the open
 * dialog brings up the next, while a dismissal cancels them all. State, resolver and queue live in
 * the module, so callers of useDialog share them.
 */
import { reactive, ref } from 'vue'
import { isDebugToolsEnabled } from '@/ui/input/debug-tools'

export type DialogMode = 'confirm' | 'alert' | 'prompt'
export type DialogVariant = 'default' | 'danger'
export type DialogMessageAlign = 'left' | 'center'

export interface DialogOptions {
  title: string
  message?: string
  confirmText?: string
  /** An empty text leaves the button out. */
  cancelText?: string
  overlayClass?: string
  variant?: DialogVariant
  messageAlign?: DialogMessageAlign
  zIndex?: number
  /** Prompts only, as are the next two. */
  defaultValue?: string
  placeholder?: string
  maxLength?: number
}

/** Prompt: the text or null. Confirm: the choice. Alert: always true. */
export type DialogAnswer = boolean | string | null

export interface DialogRequest {
  mode: DialogMode
  options: DialogOptions
  resolve: (answer: DialogAnswer) => void
}

export interface DialogState {
  open: boolean
  mode: DialogMode
  title: string
  message: string
  confirmText: string
  cancelText: string
  overlayClass: string
  variant: DialogVariant
  messageAlign: DialogMessageAlign
  zIndex: number
  inputValue: string
  placeholder: string
  maxLength: number | undefined
}

const DEFAULT_Z_INDEX = 3000

const closedState = (): DialogState => ({
  open: false,
  mode: 'confirm',
  title: '',
  message: '',
  confirmText: '确定',
  cancelText: '取消',
  overlayClass: '',
  variant: 'default',
  messageAlign: 'left',
  zIndex: DEFAULT_Z_INDEX,
  inputValue: '',
  placeholder: '',
  maxLength: undefined,
})

/** The one open dialog; the host shows it and writes `inputValue`. */
export const dialogState = reactive<DialogState>(closedState())

/** Counts the dialogs opened: two that follow each other at once are still told apart. */
export const dialogSerial = ref(0)

/**
 * Set while a dialog waits for its answer. It is cleared before it is called, so one dialog is not
 * answered twice.
 */
let pendingResolve: DialogRequest['resolve'] | null = null
let waiting: DialogRequest[] = []

/**
 * A cancelled prompt gives null, an alert true and a confirm false.
 */
const cancelAnswer = (mode: DialogMode): DialogAnswer => (mode === 'prompt' ? null : mode === 'alert')

/**
 * Expects that no dialog is pending: it overwrites resolver and state, and the promise of a dialog
 * replaced this way would never settle.
 */
export function openDialogRequest({ mode, options, resolve }: DialogRequest): void {
  const isPrompt = mode === 'prompt'
  const { zIndex } = options
  pendingResolve = resolve
  dialogSerial.value += 1
  // Writes each field, so nothing of the previous dialog stays; satisfies makes the compiler
  // report one that is left out.
  Object.assign(dialogState, {
    mode,
    title: options.title,
    message: options.message ?? '',
    confirmText: options.confirmText ?? (mode === 'alert' ? '知道了' : '确定'),
    cancelText: options.cancelText ?? '取消',
    overlayClass: options.overlayClass ?? '',
    variant: options.variant ?? 'default',
    messageAlign: options.messageAlign ?? 'left',
    zIndex: typeof zIndex === 'number' && Number.isFinite(zIndex) ? Math.trunc(zIndex) : DEFAULT_Z_INDEX,
    inputValue: (isPrompt && options.defaultValue) || '',
    placeholder: (isPrompt && options.placeholder) || '',
    maxLength: isPrompt ? options.maxLength : undefined,
    open: true,
  } satisfies DialogState)
}

/**
 * The executor of a promise runs at once, so a dialog that need not wait is already open when this
 * returns.
 */
function ask(mode: DialogMode, options: DialogOptions): Promise<DialogAnswer> {
  return new Promise((resolve) => {
    const request = { mode, options, resolve }
    if (pendingResolve || dialogState.open) waiting.push(request)
    else openDialogRequest(request)
  })
}

/** Settles the open dialog with the user's answer and opens the next one that waits. */
export function resolveDialog(confirmed: boolean): void {
  // Both have to be read before the reset below, which empties the text and sets the mode back to
  // confirm.
  const { mode, inputValue } = dialogState
  const resolve = pendingResolve
  pendingResolve = null
  Object.assign(dialogState, closedState())
  if (!resolve) return
  if (!confirmed) resolve(cancelAnswer(mode))
  else resolve(mode === 'prompt' ? inputValue : true)
  // A promise's callbacks run later, so the next dialog is open before the previous caller goes
  // on. What that caller then asks for joins the end of the queue.
  const next = waiting.shift()
  if (next) openDialogRequest(next)
}

/** Answers every dialog, open or waiting, as if it had been cancelled. */
export function dismissAllDialogs(): void {
  if (!pendingResolve && !dialogState.open && waiting.length === 0) return
  const { mode } = dialogState
  const resolve = pendingResolve
  // The queue is taken over and emptied before any answer is given, so a request made in response
  // is not dismissed along with the old ones.
  const left = waiting
  pendingResolve = null
  waiting = []
  Object.assign(dialogState, closedState())
  resolve?.(cancelAnswer(mode))
  // Each request is cancelled by its own mode, without being opened first.
  for (const request of left) request.resolve(cancelAnswer(request.mode))
}

/**
 * These wrappers narrow the shared answer type to what each kind of dialog promises its caller.
 */
const dialogs = {
  confirm: (options: DialogOptions): Promise<boolean> =>
    ask('confirm', options).then((answer) => answer === true),
  // The variant comes after the spread, so one given in the options cannot replace it.
  confirmDanger: (options: DialogOptions): Promise<boolean> =>
    ask('confirm', { ...options, variant: 'danger' }).then((answer) => answer === true),
  alert: async (options: DialogOptions | string): Promise<void> => {
    await ask('alert', typeof options === 'string' ? { title: options } : options)
  },
  // An empty string is a confirmed answer and stays distinct from null.
  promptText: (options: DialogOptions): Promise<string | null> =>
    ask('prompt', options).then((answer) => (typeof answer === 'string' ? answer : null)),
}

export function useDialog(): typeof dialogs {
  return dialogs
}

/** Steps of the dialog host, for a developer who watches it. */
export function dialogDebugLog(event: string, payload: Record<string, unknown>): void {
  if (isDebugToolsEnabled()) console.debug('[cw-dialog]', event, payload)
}
