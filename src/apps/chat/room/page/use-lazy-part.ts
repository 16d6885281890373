import { ref, shallowRef } from 'vue'

/** A part of the room that is loaded when it is first needed; what is asked of it meanwhile waits. */
export function useLazyPart<Part>() {
  const isWanted = ref(false)
  const part = shallowRef<Part | null>(null)
  let waiting: ((part: Part) => void)[] = []

  return {
    isWanted,
    part,
    want: () => void (isWanted.value = true),
    ask(work: (part: Part) => void): void {
      isWanted.value = true
      if (part.value) work(part.value)
      else waiting.push(work)
    },
    onReady(ready: Part): void {
      part.value = ready
      const asked = waiting
      waiting = []
      for (const work of asked) work(ready)
    },
  }
}
