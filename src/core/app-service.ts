import type { FrontendCommandRouter } from '@/core/gateway/command-router'
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { ForgetRules } from '@/core/session/forgetting'
import type { MiniAppStore } from './app-store'

/** What a mini-app's factory receives; it reads only what it needs. */
export interface AppServiceDeps {
  signal: SignalSubmitter
  commandRouter: FrontendCommandRouter
  httpBase: string
  getAccessToken: () => string | null
}

/** What a mini-app's factory returns. */
export interface AppService<S extends object, Actions, Api> {
  store: MiniAppStore<S>
  actions: Actions
  api: Api
  forgets: ForgetRules
}
