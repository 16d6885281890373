/** Tells every page that a picture of the user was taken down. */
export const UGC_IMAGE_REVIEW_REVERTED_EVENT = 'cw-ugc-image-review-reverted'

export function dispatchUgcImageReviewReverted(data: Record<string, unknown> = {}): void {
  window.dispatchEvent(new CustomEvent(UGC_IMAGE_REVIEW_REVERTED_EVENT, { detail: data }))
}
