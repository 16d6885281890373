/*
 * Describes what callers pass to the collect actions to change notebooks, comments and entries.
 * The actions build the payloads from these, and some fields only steer what is reloaded
 * afterwards.
 */
import type { CollectCoverItem, CollectMediaDescription, CoverStyle, PageStyle } from './collect-records'

/** How the user wants a notebook. Photos of the cover are named by their key alone. */
export interface CollectFolderInput {
  name: string
  coverStyle: CoverStyle
  coverColorHex: string
  coverLayout: CollectCoverItem[]
  pageStyle: PageStyle
  pageColorHex: string
}

interface RelatedCharacter {
  relatedCharacterId?: string | null
  relatedCharacterName?: string | null
}

export interface CreateCommentInput extends RelatedCharacter {
  hostItemId: string
  bodyText: string
  /**
   * Not part of the payload: it names the notebook to refresh if the acknowledgement names none.
   */
  folderId?: string
  parentCommentItemId?: string
  audienceCharacterId?: string | null
  audienceCharacterName?: string | null
}

export interface AudienceReadyInput {
  itemId: string
  folderId?: string
  transcript?: string
  descriptions?: CollectMediaDescription[]
}

export interface ManualItemInput extends RelatedCharacter {
  itemId: string
  /**
   * Tells which loaded list to refresh; the update itself is sent without it.
   */
  folderId: string
  title?: string
  bodyText: string
  occurredAt: string
}

export interface ItemBodyInput {
  itemId: string
  folderId: string
  bodyText: string
}
