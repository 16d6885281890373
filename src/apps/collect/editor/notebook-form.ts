/*
 * Defines what the notebook editor holds and turns new or stored notebooks into that form. It also
 * reduces a form to a string, so that two states can be compared for unsaved changes by plain
 * equality. Picked files live in the layout until they are saved.
 */
import type {
  CollectCoverItem,
  CollectFolder,
  CoverPhoto,
  CoverStyle,
  PageStyle,
} from '../data/collect-records'
import { DEFAULT_PAGE_COLOR_HEX } from '../data/normalize-folder'
import { DEFAULT_COVER_COLOR_HEX } from '../cover/cover-colors'
import { defaultCoverLayout, normalizeCoverLayout } from '../cover/cover-layout'

/** A photo that was picked here and isn't uploaded yet carries its file. */
export interface PickedPhoto extends CoverPhoto {
  file?: File
}

/**
 * The stored photo type is swapped for the one that can carry a file; titles and stickers stay as
 * they are.
 */
export type EditedItem = Exclude<CollectCoverItem, CoverPhoto> | PickedPhoto

export interface NotebookEditorForm {
  name: string
  coverStyle: CoverStyle
  coverColorHex: string
  layout: EditedItem[]
  pageStyle: PageStyle
  pageColorHex: string
}

export function newNotebookForm(name: string): NotebookEditorForm {
  return {
    name,
    coverStyle: 'linen',
    coverColorHex: DEFAULT_COVER_COLOR_HEX,
    layout: defaultCoverLayout(),
    pageStyle: 'plain',
    pageColorHex: DEFAULT_PAGE_COLOR_HEX,
  }
}

export function formOfFolder(folder: CollectFolder): NotebookEditorForm {
  const { name, coverStyle, coverColorHex, coverLayout, pageStyle, pageColorHex } = folder
  // A folder without cover items starts from the default layout, as a new notebook does.
  const layout = coverLayout.length ? normalizeCoverLayout(coverLayout) : defaultCoverLayout()
  return { name, coverStyle, coverColorHex, layout, pageStyle, pageColorHex }
}

/** Equal for forms that would be saved alike. */
export function notebookFormSnapshot({
  name,
  coverColorHex,
  pageColorHex,
  ...form
}: NotebookEditorForm): string {
  const { coverStyle, pageStyle } = form
  // Sorting by id makes the order of the items irrelevant. The copy is needed because sort works
  // in place on the form's own array.
  const layout = [...form.layout].sort((a, b) => a.id.localeCompare(b.id)).map(savedPart)
  return JSON.stringify({
    name: name.trim(),
    coverStyle,
    coverColorHex: coverColorHex.toUpperCase(),
    pageStyle,
    pageColorHex: pageColorHex.toUpperCase(),
    layout,
  })
}

function savedPart(item: EditedItem): object {
  if (item.kind !== 'photo') return item
  // The url is left out, since it only serves to show the picture and may differ for the same
  // photo.
  const { id, kind, slot, rotation, objectKey, cropX, cropY, file } = item
  // A File turns into {} in JSON, so its describing values are picked out by hand; otherwise two
  // different files would look equal.
  const { name, size, type, lastModified } = file ?? {}
  return {
    id,
    kind,
    slot,
    rotation,
    objectKey,
    cropX,
    cropY,
    file: file && { name, size, type, lastModified },
  }
}
