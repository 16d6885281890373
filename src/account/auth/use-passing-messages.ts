import { onScopeDispose, watch, type Ref } from 'vue'

const ERROR_MS = 2800
const INFO_MS = 1800

/** Lets an error or information go by itself after a moment. */
export function usePassingMessages(error: Ref<string>, info: Ref<string>): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  watch([error, info], () => {
    clearTimeout(timer)
    const [shown, lifetime] = error.value ? [error, ERROR_MS] : [info, INFO_MS]
    if (shown.value) timer = setTimeout(() => (shown.value = ''), lifetime)
  })
  onScopeDispose(() => clearTimeout(timer))
}
