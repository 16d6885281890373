import type { CreateDomain } from '../context'
import { accounts } from './accounts'
import { characterEditor } from './character-editor'
import { characters } from './characters'
import { chat } from './chat'
import { chatSearch } from './chat-search'
import { compliance } from './compliance'
import { contentTranslations } from './content-translations'
import { editorTemplates } from './editor-templates'
import { engagement } from './engagement'
import { friends } from './friends'
import { groups } from './groups'
import { imageLenses } from './image-lenses'
import { living } from './living'
import { media } from './media'
import { memories } from './memories'
import { messageMedia } from './message-media'
import { referencePhotos } from './reference-photos'
import { scopedPrefs } from './scoped-prefs'
import { shell } from './shell'
import { telemetry } from './telemetry'
import { wallet } from './wallet'
import { worldbooks } from './worldbooks'
import { writerPortraits } from './writer-portraits'

/** Every subject of the server; each is a file of its own beside this one. */
export const domains: CreateDomain[] = [
  accounts,
  compliance,
  characters,
  characterEditor,
  editorTemplates,
  worldbooks,
  memories,
  media,
  referencePhotos,
  imageLenses,
  writerPortraits,
  living,
  chat,
  friends,
  shell,
  engagement,
  chatSearch,
  contentTranslations,
  groups,
  scopedPrefs,
  telemetry,
  messageMedia,
  wallet,
]
