import { readonly } from 'vue'
import * as editing from './edit-stickers'
import {
  loadStickerPacks,
  refreshUserStandaloneStickers,
  refreshUserStickerPacks,
  resolveUserStickerPack,
} from './load-stickers'
import { prefetchStickerTab } from './preload-stickers'
import * as state from './sticker-state'

const store = {
  packs: state.packs,
  userPacks: readonly(state.userPacks),
  userStandaloneStickers: readonly(state.userStandaloneStickers),
  standaloneStickers: state.standaloneStickers,
  loading: readonly(state.loading),
  loaded: readonly(state.loaded),
  errorText: readonly(state.errorText),
  loadStickerPacks,
  refreshUserStickerPacks,
  refreshUserStandaloneStickers,
  resolveUserStickerPack,
  prefetchStickerTab,
  ...editing,
}

/** Every sticker that can be sent, and all that can be done with them; one store for the whole phone. */
export const useStickerPacks = (): typeof store => store
