import type { CreateDomain } from '../context'
import { accounts } from './accounts'
import { characters } from './characters'
import { chat } from './chat'
import { chatSearch } from './chat-search'
import { engagement } from './engagement'
import { friends } from './friends'
import { groups } from './groups'
import { messageMedia } from './message-media'
import { scopedPrefs } from './scoped-prefs'
import { shell } from './shell'
import { telemetry } from './telemetry'
import { wallet } from './wallet'

/** Every subject of the server; each is a file of its own beside this one. */
export const domains: CreateDomain[] = [
  accounts,
  characters,
  chat,
  friends,
  shell,
  engagement,
  chatSearch,
  groups,
  scopedPrefs,
  telemetry,
  messageMedia,
  wallet,
]
