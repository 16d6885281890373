/*
 * Holds a switch whose value lives on the phone, as reactive state with a setter. Creating it
 * starts a read at once; `set` does nothing until that read has settled, and then shows the new
 * value before the write has confirmed it. `unavailable` is never cleared, so a failed read or an
 * 'unsupported' answer ends all writing.
 */
import { reactive } from 'vue'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

interface PhoneSwitchSource {
  read: () => Promise<boolean | 'unsupported'>
  write: (on: boolean) => Promise<'ok' | 'unsupported'>
}

const TOO_OLD = '请更新应用'

/** A setting that the phone keeps. A phone without it disables the switch for as long as the page is open. */
export function usePhoneSwitch({ read, write }: PhoneSwitchSource) {
  const state = reactive({ value: false, loaded: false, unavailable: false, saving: false })

  function disable(reason: string): void {
    state.unavailable = true
    showCwGlobalToast(reason)
  }

  async function load(): Promise<void> {
    try {
      const answer = await read()
      if (answer === 'unsupported') disable(TOO_OLD)
      else state.value = answer
    } catch {
      disable('读取失败，请重试')
    } finally {
      state.loaded = true
    }
  }
  void load()

  async function set(value: boolean): Promise<void> {
    // Drops taps while a write runs, so in the rollbacks below `!value` is surely the value from
    // before.
    if (!state.loaded || state.unavailable || state.saving || value === state.value) return
    state.value = value
    state.saving = true
    try {
      if ((await write(value)) !== 'ok') {
        state.value = !value
        disable(TOO_OLD)
      }
    } catch {
      // A write that throws only rolls back. Unlike 'unsupported' it leaves the switch usable, so
      // the user can try again.
      state.value = !value
      showCwGlobalToast('保存失败，请重试')
    } finally {
      state.saving = false
    }
  }
  return { state, set }
}
