import { computed, ref, shallowRef } from 'vue'
import { createHomeEntry } from './route-entry'
import type { RouteEntry } from './route-entry'

export type TransitionDirection =
  'none' | 'slide-forward' | 'slide-backward' | 'app-open' | 'app-close' | 'sheet-forward' | 'sheet-backward'

/** The open pages, home screen first. Replaced by a new list on every change, never edited in place. */
export const routeStack = shallowRef<readonly RouteEntry[]>([createHomeEntry()])

/** How the last change of the stack is to be shown. */
export const transitionDirection = ref<TransitionDirection>('none')

/** The page on top. The stack is never empty. */
export const currentRoute = computed(() => routeStack.value.at(-1)!)
