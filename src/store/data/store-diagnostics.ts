/*
 * Turns thrown values into text and sends the store's load and render failures as events, each
 * with a snapshot of the client's environment.
 */
import { clientEnvironmentSnapshot, trackJourneyEvent } from '@/platform/journey-events'

export const BATTERY_STORE_ERROR_CODES = {
  RENDER_FAILED: 3001,
  PRODUCTS_LOAD_FAILED: 3002,
  STOREKIT_PRODUCTS_FAILED: 3003,
  ORDER_CREATE_FAILED: 3005,
  IAP_FAILED: 3006,
  VERIFY_FAILED: 3007,
  CHUNK_LOAD_FAILED: 3008,
  FINISH_FAILED: 3009,
} as const

type Fields = Record<string, unknown>

const ERROR_LENGTH = 500

/** An error's message, or whatever else was thrown, as text. */
export function errorText(error: unknown): string {
  return error instanceof Error ? error.message : String(error ?? '')
}

/**
 * Bounds what an event carries: of a message with 600 characters the last 100 are cut off.
 */
export const shortErrorText = (error: unknown): string => errorText(error).slice(0, ERROR_LENGTH)

export const reportStoreLoadFailed = (fields: Fields): void => report('battery_store.load_failed', fields)
export const reportStoreRenderFailed = (fields: Fields): void => report('battery_store.render_failed', fields)

function report(eventName: string, fields: Fields): void {
  const { surface, buildId, apiEnv, apiBase, userAgent } = clientEnvironmentSnapshot()
  const error = 'error' in fields ? { error: shortErrorText(fields.error) } : {}
  // The order of the spreads matters: the caller's fields may replace those of the environment,
  // and the shortened text must come last to replace the raw error.
  trackJourneyEvent(eventName, { surface, buildId, apiEnv, apiBase, userAgent, ...fields, ...error })
}
