import type { App } from 'vue'
import { isPresentableSurface } from '@/platform/startup/surface-probe'

/** Logs every error of the app, and keeps the first one that came before its mount was over. */
export function watchMount(app: App, tag: string) {
  let mounting = true
  let failure: unknown = null

  function note(error: unknown): void {
    if (mounting) failure ??= error ?? new Error('unknown')
  }

  app.config.errorHandler = (error, _instance, info) => {
    console.error(tag, info, error)
    note(error)
  }

  return {
    note,
    /** Ends the watch. Answers the error that left the page without anything to see, or null. */
    finish(): unknown {
      mounting = false
      return failure && !isPresentableSurface(document.getElementById('app')) ? failure : null
    },
  }
}
