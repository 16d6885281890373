/*
 * Tracks which text field inside a scope has the focus, and turns the keyboard's inset into styles
 * and scrolling that keep this field visible. Focus events set `focusedField`; together with the
 * keyboard's phase and inset it yields `activeInset`, which feeds the styles. In form mode
 * `FormFieldAlignment` scrolls, reading the current state through getters, with typing and
 * dragging as reasons to wait; the other modes centre the field with `scrollIntoView`. Call it
 * during a component's setup, since it registers lifecycle hooks.
 */
import { computed, nextTick, onBeforeUnmount, onMounted, ref, shallowRef, watch } from 'vue'
import type { CSSProperties, Ref } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import { glide } from '@/platform/display/reduced-motion'
import { onlyTouch, whileElement } from './element-listeners'
import type { ElementRef } from './element-listeners'
import { isKeyboardField, scrollContainerOf } from './field-geometry'
import { FieldTyping } from './field-typing'
import { FormFieldAlignment } from './form-field-alignment'
import type { KeyboardState } from './keyboard-state'
import {
  forgetKeyboardHeight,
  recallKeyboardHeight,
  rememberKeyboardHeight,
} from './remembered-keyboard-height'
import { useNativeKeyboardState } from './use-native-keyboard-state'

const SAFE_BOTTOM = 'var(--cw-effective-safe-bottom, var(--cw-safe-bottom))'
const DRAG_PX = 12
const DRAG_WINDOW_MS = 1500
const CENTRE_AGAIN_MS = [120, 280, 520]

export interface FocusScopeOptions {
  mode: 'form' | 'modal' | 'sheet'
  /** Its `focusin` and `focusout` go to the scope's handlers. */
  scopeRef: ElementRef
  scrollRef?: ElementRef
  /** Kebab-case; the keyboard's height is remembered under it. */
  pageName: string
  /** What the page would tell a trace of the scope; none is kept. */
  extra?: () => Record<string, unknown>
  /** The form ends above a dock with its main button. */
  longFormBottomPadding?: 'primary-action'
  /**
   * Affects only the centring of modals and sheets; a form is aligned regardless.
   */
  disableFocusScrollIntoView?: boolean
  /** Drawn on top of the keyboard. */
  keyboardAccessoryRef?: ElementRef
  keyboard?: KeyboardState
}

export interface FocusScope {
  keyboard: KeyboardState
  activeInset: Readonly<Ref<number>>
  hasFocusedInput: Readonly<Ref<boolean>>
  scopeStyle: Readonly<Ref<CSSProperties>>
  /** For a scroll element of its own. */
  scrollStyle: Readonly<Ref<CSSProperties>>
  onFocusIn: (event: FocusEvent) => void
  onFocusOut: () => void
  realignFocusedField: () => void
}

/** Keeps the focused text field of a form, a dialog or a sheet above the on-screen keyboard. */
export function useKeyboardAwareFocusScope(options: FocusScopeOptions): FocusScope {
  const { mode, scopeRef, scrollRef, pageName } = options
  const keyboard = options.keyboard ?? useNativeKeyboardState()
  const { nativeShell, platform } = detectPlatformRuntime()
  // There the window itself shrinks, so nothing is to be kept free.
  const windowShrinks = nativeShell && platform === 'android'
  const isForm = mode === 'form'

  const focusedField = shallowRef<HTMLElement | null>(null)
  // The last height above 0 seen while the keyboard was opening or open. It outlives the focus, so
  // the room can stay while the keyboard closes.
  const lastInset = ref(0)
  const rememberedInset = ref(0)
  let draggedUntil = 0

  // A 0 falls through to the next source. On a first focus with a remembered 300 this gives 0, 0,
  // then 300, so the room exists before the keyboard reports anything; once it has shown 340, that
  // value wins over the remembered one.
  const expectedInset = computed(() =>
    windowShrinks ? keyboard.inset.value : keyboard.inset.value || lastInset.value || rememberedInset.value,
  )
  const activeInset = computed(() => {
    const live = keyboard.inset.value
    const phase = keyboard.phase.value
    // Modals, sheets and shrinking windows use only the live value, without a guess from earlier
    // heights.
    if (windowShrinks || !isForm) return focusedField.value ? live : 0
    if (focusedField.value) return expectedInset.value
    // Without a focused field the form keeps its last room during `closing`, so the content does
    // not jump while the keyboard slides away. It drops to 0 at `idle`, or when an open keyboard
    // covers nothing.
    return phase === 'idle' || (phase === 'open' && live === 0) ? 0 : lastInset.value
  })

  // Everything is passed as a function, so each alignment reads the values of its own moment. This
  // also lets `typingLeft` name `typing`, which is created only afterwards because it needs
  // `alignment` in turn.
  const alignment = new FormFieldAlignment({
    field: () => focusedField.value,
    container: () =>
      focusedField.value && scrollContainerOf(focusedField.value, scopeRef.value, scrollRef?.value),
    phase: () => keyboard.phase.value,
    liveInset: () => keyboard.inset.value,
    activeInset: () => activeInset.value,
    expectedInset: () => expectedInset.value,
    accessory: () => options.keyboardAccessoryRef?.value,
    typingLeft: () => typing.remaining,
    draggingLeft: () => Math.max(0, draggedUntil - performance.now()),
    aligned: (inset) => {
      // An inset of 0 must not replace a useful height that is already remembered.
      if (inset <= 0 || windowShrinks) return
      rememberedInset.value = inset
      rememberKeyboardHeight(pageName, inset)
    },
  })
  const typing = new FieldTyping((reason) => alignment.schedule(reason))

  let centreTimers: ReturnType<typeof setTimeout>[] = []
  function centreField(): void {
    if (options.disableFocusScrollIntoView) return
    const centre = (behavior: ScrollBehavior): void =>
      focusedField.value?.scrollIntoView({ block: 'center', inline: 'nearest', behavior })
    // A new call restarts the series, so centring from an earlier field or keyboard change does
    // not pile up.
    centreTimers.forEach(clearTimeout)
    void nextTick(() => centre(glide()))
    // The later rounds, at 120, 280 and 520 ms, jump without animation and correct the position if
    // the layout has moved since. Each reads `focusedField` when it fires.
    centreTimers = CENTRE_AGAIN_MS.map((delay) => setTimeout(() => centre('auto'), delay))
  }

  function focusField(field: HTMLElement): void {
    // Focus events may report the same field twice; its alignment and typing state must survive
    // that.
    if (field === focusedField.value) return
    focusedField.value = field
    alignment.forget()
    if (isForm) typing.watch(field)
  }
  // Also runs before unmount, so that no timer goes on for a field that is gone.
  function leaveFields(): void {
    focusedField.value = null
    typing.stop()
    alignment.stop()
    centreTimers.forEach(clearTimeout)
  }
  function realignFocusedField(): void {
    if (isForm && focusedField.value) alignment.scheduleAfterLayout('focus')
  }

  function onFocusIn({ target }: FocusEvent): void {
    if (!isKeyboardField(target)) return
    focusField(target)
    if (isForm) alignment.schedule('focus')
    else centreField()
  }
  function onFocusOut(): void {
    // During `focusout` the next element is not yet the active one. After the timeout,
    // `document.activeElement` tells a move to another field of the scope from a real departure.
    setTimeout(() => {
      const active = document.activeElement
      if (!isKeyboardField(active) || !scopeRef.value?.contains(active)) {
        leaveFields()
        return
      }
      focusField(active)
      if (isForm) realignFocusedField()
      else centreField()
    })
  }

  watch([keyboard.inset, keyboard.phase], ([inset, phase]) => {
    const showing = phase === 'opening' || phase === 'open'
    // Recorded even when no field of this scope has the focus. Values from the closing phase are
    // left out, or the room would shrink along with the keyboard.
    if (!windowShrinks && showing && inset > 0) lastInset.value = inset
    if (!focusedField.value) return
    if (!isForm) centreField()
    else if (phase === 'opening') alignment.scheduleAfterLayout('keyboard')
    else if (phase === 'open') alignment.keyboardOpen()
  })

  if (isForm) {
    onMounted(() => {
      // Where the window shrinks, a stored height would reserve room a second time.
      if (windowShrinks) forgetKeyboardHeight(pageName)
      else rememberedInset.value = recallKeyboardHeight(pageName)
    })
    whileElement(scopeRef, (scope, signal) => {
      let startY = 0
      const passive = { passive: true, signal }
      scope.addEventListener('touchstart', (event) => (startY = onlyTouch(event)?.clientY ?? startY), passive)
      scope.addEventListener(
        'touchmove',
        (event) => {
          const touch = onlyTouch(event)
          // Only vertical travel since the touch began counts. Each further move beyond 12 px
          // renews the window, so a long drag keeps the alignment waiting until 1500 ms after its
          // last such move.
          if (touch && Math.abs(touch.clientY - startY) >= DRAG_PX) {
            draggedUntil = performance.now() + DRAG_WINDOW_MS
          }
        },
        passive,
      )
    })
  }
  onBeforeUnmount(leaveFields)

  const scrollPadding = (): string => `calc(${SAFE_BOTTOM} + 96px + ${activeInset.value}px)`
  const scopeStyle = computed<CSSProperties>(() => {
    const inset = activeInset.value
    const style: CSSProperties = { '--cw-keyboard-aware-inset': `${inset}px` }
    if (mode === 'form') {
      // The dock's padding applies only at inset 0; with the keyboard up, the form takes the
      // computed padding, such as 24 + 300 px plus the safe area.
      const aboveDock = options.longFormBottomPadding === 'primary-action' && inset === 0
      return {
        ...style,
        '--cw-form-keyboard-scroll-margin': inset > 0 ? `${inset + 16}px` : '0px',
        paddingBottom: aboveDock
          ? 'var(--cw-primary-action-scroll-padding)'
          : `calc(${SAFE_BOTTOM} + 24px + ${inset}px)`,
        scrollPaddingBottom: scrollPadding(),
      }
    }
    if (mode === 'modal') {
      // With an inset of 300 the padding is 316 px and the scroll padding 396 px. The modal
      // scrolls only while there is an inset.
      return {
        ...style,
        paddingBottom: `${16 + inset}px`,
        scrollPaddingBottom: `${96 + inset}px`,
        overflowY: inset > 0 ? 'auto' : 'hidden',
      }
    }
    // A sheet gets the custom property alone; its scroll element takes `scrollStyle`.
    return style
  })

  return {
    keyboard,
    activeInset,
    hasFocusedInput: computed(() => focusedField.value !== null),
    scopeStyle,
    scrollStyle: computed(() => ({ scrollPaddingBottom: scrollPadding() })),
    onFocusIn,
    onFocusOut,
    realignFocusedField,
  }
}
