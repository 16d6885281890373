import { trackJourneyEvent } from '@/platform/journey-events'

type MediaStep = 'summary_job_created' | 'summary_job_succeeded' | 'pending_media_task_failed'

/** After the work at hand: a report holds nothing up. */
export function reportMediaStep(phase: MediaStep, facts: Record<string, unknown>): void {
  setTimeout(() => trackJourneyEvent('media.image_send_diagnostic', { phase, ...facts }), 0)
}
