import type { MiniAppStore } from '@/core/app-store'
import type { LetterApi } from './letter-api'
import type { LetterEntities } from './letter-entities'
import type { LetterState } from './letters-state'
import type { Revision } from './revision'

/** What the parts of the letters' actions share. */
export interface LetterContext {
  store: MiniAppStore<LetterState>
  api: LetterApi
  entities: LetterEntities
  /** Begins anew with another identity: nothing of the former one may show. */
  scope: Revision
  /** Begins anew when the server may have newer letters. */
  changes: Revision
}
