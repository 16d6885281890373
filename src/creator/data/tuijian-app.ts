/*
 * Builds the actions around the signal submitter that the app hands in.
 */
import type { AppServiceDeps } from '@/core/app-service'
import { TuijianActions } from './tuijian-actions'

export function createTuijianApp({ signal }: AppServiceDeps) {
  return { actions: new TuijianActions(signal), forgets: {} }
}
