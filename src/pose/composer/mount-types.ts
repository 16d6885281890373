import type { Both, PersonId } from '../engine/figures/person'

/** What is known of a shot beside its picture. */
export interface ShotMeta {
  view: 'orbit' | 'selfie'
  /** Through whose eyes it was taken. */
  eyeView: PersonId | ''
  colorA: string
  colorB: string
  /** Whole centimetres. */
  heightA: number | null
  heightB: number | null
  poseLabel: string
  handNote: string
  night: boolean
}

export interface HistoryPhoto {
  id: string
  thumbUrl: string
  imageUrl: string
  objectKey: string
  /** ISO time. */
  createdAt: string
}

/** The last photo of a page; the next page begins after it. */
export interface HistoryCursor {
  createdAt: string
  id: string
}

export interface HistoryPage {
  photos: HistoryPhoto[]
  /** Both empty after the last page. */
  nextCreatedAt: string
  nextId: string
}

export type CompletedPhoto = Omit<HistoryPhoto, 'thumbUrl'>

/** Photos that the host keeps. */
export interface PhotoHistorySource {
  list(request: { cursor: HistoryCursor | null }): Promise<HistoryPage>
  /** What the last generation gave. */
  completedPhoto(): CompletedPhoto | null
  open(id: string, photos: readonly HistoryPhoto[]): void
  /** Shows the completed photo; false when there is none. */
  openCompleted(): Promise<boolean>
}

export interface PhotoRequest {
  sceneImage: Blob
  refA: Blob | null
  refB: Blob | null
  shotMeta: ShotMeta | null
}

/** Null when the photo is to be found in the host's history only. */
export type GeneratePhoto = (request: PhotoRequest) => Promise<Blob | null>

/** Takes a picked reference photo and gives the address under which it shows. */
export type PickReference = (who: PersonId, file: File) => Promise<string>

export interface ColorSwatch {
  color: string
  label: string
}

export interface CoupleSelfieMountOptions {
  /** Person A, as whom the user acts, and person B. */
  maskName?: string
  peerName?: string
  /** Centimetres. */
  heightA?: number
  heightB?: number
  maskGender?: string
  peerGender?: string
  /** `#` and six hex digits. */
  colorA?: string
  colorB?: string
  colorSwatches?: readonly ColorSwatch[]
  refA?: Blob | null
  refB?: Blob | null
  /** Shown where there is no blob. */
  refAUrl?: string
  refBUrl?: string
  /** Reference photos are the host's: none is read from this device. */
  lockRefs?: boolean
  qualityTier?: string
  framing?: { fov?: number; fitMargin?: number }
  /** The shot is framed as the screen is. */
  shotFromScreen?: boolean
  onBack?: () => void
  onPickRef?: PickReference
  historySource?: PhotoHistorySource
  generate?: GeneratePhoto
}

export interface CoupleSelfieMount {
  /** The phone's own back button: closes what lies on top, else asks whether to leave. */
  back(): void
  dispose(): void
}

export type MountCoupleSelfie = (root: HTMLElement, options?: CoupleSelfieMountOptions) => CoupleSelfieMount

export type PeopleNames = Both<string>
