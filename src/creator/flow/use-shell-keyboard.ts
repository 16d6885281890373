/*
 * Works out how much of the page the on-screen keyboard covers and scrolls the focused field into
 * the part that stays visible. The height comes from the native side or, in a browser, also from
 * the visual viewport. The caller attaches the two focus handlers, which tell when a text field is
 * in use; a change of the height then centres that field again.
 */
import { computed, nextTick, onBeforeUnmount, onMounted, ref, watch, type Ref } from 'vue'
import { glide } from '@/platform/display/reduced-motion'
import { detectPlatformRuntime } from '@/platform/bridge'
import { useNativeKeyboardState } from '@/ui/input/use-native-keyboard-state'

/** Less than this is the browser's own bars moving. */
const SMALLEST_KEYBOARD_PX = 80
const AFTER_INSET_MS = 180
const AFTER_FOCUS_MS = 80
const FIELD_GAP_PX = 20

const isTextField = (element: unknown): element is HTMLElement =>
  element instanceof HTMLTextAreaElement ||
  (element instanceof HTMLInputElement && !['button', 'checkbox', 'file', 'radio'].includes(element.type))

/** Keeps the field in use above the keyboard, and brings a field that was left out into view. */
export function useShellKeyboard(shell: Ref<HTMLElement | null>, area: Ref<HTMLElement | null>) {
  const { inset: nativeInset } = useNativeKeyboardState()
  const { nativeShell } = detectPlatformRuntime()
  const webInset = ref(0)
  // Inside the native shell only the native value counts; elsewhere the larger of the two wins.
  const inset = computed(() =>
    nativeShell ? nativeInset.value : Math.max(nativeInset.value, webInset.value),
  )
  let isEditing = false
  let pending: ReturnType<typeof setTimeout> | undefined

  // With a window of 800 and a viewport of 500 at offset 0, 300 pixels are covered and become the
  // inset. A viewport of 750 leaves 50, which is below the limit and gives 0, as does any height
  // while no text field is in use.
  function measure(): void {
    const viewport = window.visualViewport
    const covered = viewport ? window.innerHeight - viewport.height - viewport.offsetTop : 0
    webInset.value = isEditing && Math.round(covered) >= SMALLEST_KEYBOARD_PX ? Math.round(covered) : 0
  }

  // All callers share one timer, so a keyboard that opens right after the focus replaces the
  // earlier scroll instead of adding a second one.
  function centreFocusedField(delay: number): void {
    clearTimeout(pending)
    pending = setTimeout(() => {
      // Looked up when the timer fires, since the focus may have moved or left the area by then.
      const field = document.activeElement
      if (field && area.value?.contains(field)) field.scrollIntoView({ block: 'center', behavior: glide() })
    }, delay)
  }

  function onFocusIn({ target }: FocusEvent): void {
    if (!isTextField(target)) return
    isEditing = true
    measure()
    centreFocusedField(AFTER_FOCUS_MS)
  }

  // Whatever has the focus one tick later decides: a text field within the shell keeps the editing
  // state, anything else ends it and drops the web inset to 0.
  async function onFocusOut(): Promise<void> {
    await nextTick()
    const field = document.activeElement
    isEditing = isTextField(field) && shell.value?.contains(field) === true
    measure()
  }

  // Waits a tick so that a field rendered by the same change can be found.
  async function showField(key: string): Promise<void> {
    await nextTick()
    const list = area.value
    const field = key && list?.querySelector(`[data-create-field="${CSS.escape(key)}"]`)
    // Turns the field's place on screen into a scroll offset: scrolled by 300, with the field at
    // 450 and the list at 100, the target is 630. An empty key or an absent field scrolls to the
    // top.
    const offset = field
      ? list!.scrollTop + field.getBoundingClientRect().top - list!.getBoundingClientRect().top - FIELD_GAP_PX
      : 0
    list?.scrollTo({ top: Math.max(0, offset), behavior: glide() })
  }

  watch(inset, () => centreFocusedField(AFTER_INSET_MS))
  onMounted(() => {
    window.visualViewport?.addEventListener('resize', measure)
    window.visualViewport?.addEventListener('scroll', measure)
  })
  onBeforeUnmount(() => {
    // Without this a waiting scroll could still run after the page is gone.
    clearTimeout(pending)
    window.visualViewport?.removeEventListener('resize', measure)
    window.visualViewport?.removeEventListener('scroll', measure)
  })

  return { inset, onFocusIn, onFocusOut, showField }
}
