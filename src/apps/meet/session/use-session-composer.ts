/*
 * Coordinates the text field, press-to-talk and the wells below the row, and turns the dock's
 * events into state changes. Most changes of `chrome` go through `nextComposerChrome`, so the
 * transitions are decided there. `wantsKeyboard` guards focus that arrives late, and
 * `swallowUntil` guards against the click that follows a press. Sending, scrolling and the
 * keyboard belong to the objects passed in.
 */
import { computed, nextTick, ref, watch } from 'vue'
import { glide } from '@/platform/display/reduced-motion'
import type { PageAppearanceValues } from '@/ui/chat/page-appearance'
import { blurActiveEditable } from '@/ui/input/use-keyboard-dismiss-on-tap'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import {
  clipVoiceTranscript,
  composerChromeAfterHiding,
  composerShowsSend,
  isComposerLocked,
  isComposerWell,
  nextComposerChrome,
  type ComposerChrome,
  type ComposerChromeEvent,
} from '../composer/composer-chrome'
import { logComposerEvent } from '../data/meet-log'
import { isJianmianChromeSlotHidden } from '../look/jianmian-chrome'
import type { FollowTailOptions } from '../stage/use-stage-scroll'
import { useInspiration } from './use-inspiration'
import { useMeetVoiceInput } from './use-meet-voice-input'
import type { useSessionKeyboard } from './use-session-keyboard'
import type { useSessionSending } from './use-session-sending'

const GHOST_CLICK_MS = 450
/** Taps on these never close what is open. */
const OWN_AREAS =
  '.jm-composer-dock, .jm-collect-slot, .jm-header, .cw-context-menu-overlay, .jm-tap-hint, .jm-message, button, input, textarea, select, a, [role="button"], [contenteditable="true"]'
/**
 * Shorter than the list above: with a well open, a press on a message or on a button elsewhere
 * dismisses the well.
 */
const WELL_AREAS = '.jm-composer-dock, .jm-collect-slot, .jm-header, .cw-context-menu-overlay'

export interface SessionComposerOptions {
  keyboard: ReturnType<typeof useSessionKeyboard>
  sending: ReturnType<typeof useSessionSending>
  icons: () => PageAppearanceValues
  isWaiting: () => boolean
  isEnded: () => boolean
  isReadonly: () => boolean
  stopVoice(): void
  followTail(options: FollowTailOptions): void
  openInvite?: () => void
}

/** Typing, talking and what opens below the row; only one of them at a time. */
export function useSessionComposer(options: SessionComposerOptions) {
  const { keyboard, sending, isWaiting, isEnded, isReadonly, stopVoice, followTail } = options
  const inputMode = ref<'text' | 'voice'>('text')
  const chrome = ref<ComposerChrome>('collapsed')
  const isFocused = ref(false)
  /** The user wants to type: a focus that is on its way may still arrive. */
  let wantsKeyboard = false
  let swallowUntil = 0

  const isLocked = computed(() => isComposerLocked({ waiting: isWaiting(), ended: isEnded() }))
  const isClosed = (): boolean => isReadonly() || isEnded()
  const change = (event: ComposerChromeEvent): void =>
    void (chrome.value = nextComposerChrome(chrome.value, event))

  const voice = useMeetVoiceInput({
    onTranscript(heard) {
      const transcript = clipVoiceTranscript({ transcript: heard })
      // Nothing is sent or kept once the session has ended or is read-only.
      if (isClosed() || !transcript) return
      if (!isWaiting()) return sending.sendSpoken(transcript)
      showCwGlobalToast('角色正在行动，请稍后再发')
      inputMode.value = 'text'
      // While a character acts the words can't be sent, so the row goes back to text and `keep`
      // takes them.
      sending.keep(transcript)
    },
    onError: (message) => void (isClosed() || showCwGlobalToast(message)),
  })
  const inspiration = useInspiration(() => {
    change('dismissWell')
    wantsKeyboard = false
  })

  function putKeyboardAway(): void {
    wantsKeyboard = false
    blurActiveEditable()
  }
  async function callKeyboard(): Promise<void> {
    wantsKeyboard = true
    await nextTick()
    // Checked again in the frame, because a well may have opened or been dismissed since the call.
    requestAnimationFrame(() => wantsKeyboard && keyboard.field.value?.focus({ preventScroll: true }))
  }

  watch(isWaiting, (now) => now && change('lock'))
  watch(keyboard.phase, (phase) => {
    // A field that still has the focus keeps its state, even though the keyboard reports closing.
    if (!isFocused.value && (phase === 'idle' || phase === 'closing')) change('keyboardClosedEmpty')
  })
  watch(options.icons, (icons) => {
    const hidden = {
      fish: isJianmianChromeSlotHidden(icons, 'fish'),
      plus: isJianmianChromeSlotHidden(icons, 'plus'),
    }
    // Applied to the current state, since the icon just hidden may belong to the well that is
    // open.
    chrome.value = composerChromeAfterHiding(chrome.value, hidden)
  })
  // A capture under way is dropped as soon as either lock is set, so its transcript never arrives.
  watch([isEnded, isReadonly], (locks) => locks.includes(true) && voice.abort())

  async function tapFish(): Promise<void> {
    if (isLocked.value) return
    inputMode.value = 'text'
    // With the well already open, the same tap leads back to typing and requests nothing.
    if (chrome.value === 'inspirationWell') {
      change('tapFish')
      return callKeyboard()
    }
    const isFirstUse = await inspiration.showFirstUseNotice()
    // The notice may have been open for long; a round can have started or the session become
    // read-only meanwhile.
    if (isLocked.value || isReadonly()) return
    change('tapFish')
    putKeyboardAway()
    // The tap that closed the notice may still produce a click, which would land on the page
    // beneath.
    if (isFirstUse) swallowClicks()
    await inspiration.request()
  }

  const swallowClicks = (): void => void (swallowUntil = Date.now() + GHOST_CLICK_MS)
  const isIn = (event: Event, areas: string): boolean =>
    event.target instanceof Element && event.target.closest(areas) !== null

  return {
    inputMode,
    chrome,
    isFocused,
    isLocked,
    voice,
    events: {
      focus(): void {
        inputMode.value = 'text'
        isFocused.value = true
        // A direct tap on the field gets here without `callKeyboard`, so the wish is recorded here
        // too.
        wantsKeyboard = true
        change('focusInput')
        logComposerEvent('focus')
        followTail({ force: true, behavior: glide(), activateFollow: true })
      },
      blur(): void {
        isFocused.value = false
        logComposerEvent('blur')
      },
      send(): void {
        inputMode.value = 'text'
        sending.sendTyped()
      },
      plus(): void {
        if (isLocked.value) return
        inputMode.value = 'text'
        // The same button sends when `composerShowsSend` says so; otherwise it opens or closes the
        // well.
        if (composerShowsSend(chrome.value, sending.text.value)) return sending.sendTyped()
        change('tapPlus')
        // Reads the state after the change: an opened well replaces the keyboard, anything else
        // brings it back.
        if (chrome.value === 'plusWell') putKeyboardAway()
        else void callKeyboard()
      },
      fish: () => void tapFish(),
      inspirationPick(line: string): void {
        if (!line.trim()) return
        // Replaces what was typed and leaves the sending to the user.
        sending.text.value = line
        inputMode.value = 'text'
      },
      invite(): void {
        if (isLocked.value || isReadonly()) return
        chrome.value = 'collapsed'
        putKeyboardAway()
        options.openInvite?.()
      },
      requestVoiceMode(): void {
        // A capture that is still finishing or transcribing must come to rest first.
        if (isLocked.value || voice.phase.value !== 'idle') return
        if (!voice.supported) return showCwGlobalToast('当前设备不支持语音输入')
        change('dismissWell')
        putKeyboardAway()
        inputMode.value = 'voice'
        voice.prepare()
        stopVoice()
      },
      requestKeyboardMode(): void {
        // Gives up whatever is being recorded or transcribed, without a message.
        voice.abort()
        inputMode.value = 'text'
        void callKeyboard()
      },
      voiceHoldStart(): void {
        if (!voice.supported || isLocked.value) return
        // Stopped before the capture starts; a repeated press is then ignored by `voice.start`,
        // which needs the idle phase.
        stopVoice()
        void voice.start()
      },
      voiceHoldEnd: (cancelled: boolean) => void voice.finish(cancelled),
      // When waiting has begun, this ends like a normal release and `onTranscript` keeps the
      // words. A hold under 400 ms is still dropped by `finish`.
      voiceHoldCancel(): void {
        // What was said until somebody began to act isn't lost.
        if (isWaiting() && !isClosed()) void voice.finish(false)
        else voice.abort()
      },
    },
    /** Before anything on the page gets the press. */
    pressPage(event: PointerEvent): void {
      if (!isComposerWell(chrome.value) || isIn(event, WELL_AREAS)) return
      change('dismissWell')
      wantsKeyboard = false
      // The press is stopped here, but its click would still follow and hit whatever lies under
      // the finger.
      swallowClicks()
      event.stopPropagation()
    },
    captureClick(event: MouseEvent): void {
      // After a press at 1000 ms, a click at 1449 is swallowed and one at 1450 passes. The reset
      // below limits this to a single click.
      if (Date.now() >= swallowUntil) return
      swallowUntil = 0
      event.preventDefault()
      event.stopPropagation()
    },
    clickPage(event: MouseEvent): void {
      // Nothing happens on a read-only page or for taps on controls and messages, so using them
      // leaves the keyboard open.
      if (!isReadonly() && !isIn(event, OWN_AREAS)) putKeyboardAway()
    },
  }
}
