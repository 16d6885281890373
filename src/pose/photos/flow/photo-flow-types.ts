import type {
  GeneratePhoto,
  PeopleNames,
  PhotoHistorySource,
  PickReference,
  ShotMeta,
} from '@/pose/composer/mount-types'
import type { Both, PersonId } from '@/pose/engine/figures/person'
import type { PoseStageApi } from '@/pose/stage/pose-stage-api'

export interface PhotoFlowOptions {
  /** Only this look has photos; any other gets a flow that does nothing. */
  DEZAZ_THEME: boolean
  app: Pick<PoseStageApi, 'exportBlob'>
  showToast(text: string): void
  shareOrDownload(blob: Blob, fileName?: string): void | Promise<void>
  /** Null closes every sheet. */
  applyDezazSheet(sheet: null): void
  setEditMode(isOn: boolean): void
  setShotPreview(isShown: boolean): void
  getLastShot(): Blob | null
  getLastShotMeta(): ShotMeta | null
  state: { readonly editMode: boolean }
  names?: PeopleNames
  generate?: GeneratePhoto
  /** Given: photos are the host's, and none is kept on this device. */
  historySource?: PhotoHistorySource
  onPickRef?: PickReference
  /** Reference photos are never read from this device. */
  lockRefs?: boolean
}

export interface NewReference {
  /** Keep it on this device for the next visit; true unless given. */
  persist?: boolean
  /** Shown where there is no blob. */
  displayUrl?: string
}

export interface PhotoFlow {
  openPhotoHistory(): Promise<void>
  closePhotoHistory(): void
  /** Makes the couple's photo from the last shot. */
  handleCouplePhoto(): Promise<void>
  handleDownloadView(): Promise<void>
  onShotReady(): void
  setRef(who: PersonId, blob: Blob | null, options?: NewReference): void
  getRefs(): Both<Blob | null>
  openViewer(id: string): Promise<void>
  renderHistory(): Promise<void>
  setLoading(isOn: boolean): void
  paintProgress(percent: number): void
  finishProgress(): Promise<void>
  stopProgress(): void
  getProgress(): number
  /** Closes the uppermost of the flow's own layers; false when none is open. */
  closeTopLayer(): boolean
  release(): void
}
