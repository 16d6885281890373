import { getCurrentScope, onScopeDispose } from 'vue'

/** Tells every page that a picture of the user was taken down. */
export const UGC_IMAGE_REVIEW_REVERTED_EVENT = 'cw-ugc-image-review-reverted'

export function dispatchUgcImageReviewReverted(data: Record<string, unknown> = {}): void {
  window.dispatchEvent(new CustomEvent(UGC_IMAGE_REVIEW_REVERTED_EVENT, { detail: data }))
}

/** For as long as the page that asks is there. */
export function onImageReviewReverted(listener: (data: Record<string, unknown>) => unknown): void {
  const hear = (event: Event) => void listener(Object((event as CustomEvent<unknown>).detail))
  window.addEventListener(UGC_IMAGE_REVIEW_REVERTED_EVENT, hear)
  if (getCurrentScope()) {
    onScopeDispose(() => window.removeEventListener(UGC_IMAGE_REVIEW_REVERTED_EVENT, hear))
  }
}
