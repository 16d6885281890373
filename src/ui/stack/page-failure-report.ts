import { clientEnvironmentSnapshot, trackJourneyEvent } from '@/platform/journey-events'

export type Fields = Record<string, unknown>

export function reportPageEvent(eventName: string, context: object, fields: Fields = {}): void {
  trackJourneyEvent(eventName, { ...clientEnvironmentSnapshot(), ...context, ...fields })
}

/** A page that fails while a call runs also belongs in the record of that call. */
export function reportPageFailure(context: Fields, fields: Fields): void {
  reportPageEvent('page.async_load_failed', context, fields)
  const { pageName = null, pageId = null, kind = null } = context
  void import('@/voice/data/call-telemetry')
    .then(({ reportVoiceCallStep }) =>
      reportVoiceCallStep('ui.async_load_failed', { pageName, pageId, kind, ...fields }, 'error'),
    )
    .catch(() => undefined)
}
