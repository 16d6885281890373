import { nextTick } from 'vue'
import { glide } from '@/platform/display/reduced-motion'
import { WRITER_DETAIL_STAGE } from './create-stages'

/** A stage that is only now being fetched gets this long. */
const WAIT_MS = 2000
const FOCUSABLE = 'button, input, textarea, [tabindex]'
/** Marks each card of the long description with the key of its block. */
const DETAIL_CARD = '[data-detailed-setting]'

function find(host: HTMLElement, stageIndex: number, fieldKey: string): HTMLElement | null {
  const field = host.querySelector<HTMLElement>(`[data-create-field="${CSS.escape(fieldKey)}"]`)
  return field ?? (stageIndex === WRITER_DETAIL_STAGE ? host.querySelector<HTMLElement>(DETAIL_CARD) : null)
}

function show(field: HTMLElement, fieldKey: string): void {
  field.scrollIntoView({ block: 'center', behavior: glide() })
  const card =
    fieldKey === 'role_summary' &&
    field.querySelector(`${DETAIL_CARD}:not([data-create-field="catchphrase"])`)
  const target = card || (field.matches(FOCUSABLE) ? field : field.querySelector(FOCUSABLE))
  if (target instanceof HTMLElement) target.focus({ preventScroll: true })
}

/** Leads the user to the field that needs them. Answers the way to give that up. */
export function focusCreateField(host: HTMLElement, stageIndex: number, fieldKey: string): () => void {
  let observer: MutationObserver | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let isOver = false
  const stop = () => {
    isOver = true
    observer?.disconnect()
    clearTimeout(timer)
  }
  const attempt = () => {
    const field = isOver ? null : find(host, stageIndex, fieldKey)
    if (!field) return
    stop()
    show(field, fieldKey)
  }
  void nextTick(() => {
    attempt()
    if (isOver) return
    observer = new MutationObserver(attempt)
    observer.observe(host, { childList: true, subtree: true })
    timer = setTimeout(stop, WAIT_MS)
  })
  return stop
}
