/*
 * Sends reports about content by way of the `supportFetch` that the feedback pages use, with
 * 'content_report' as its fixed first argument.
 */
import type { ApiCall } from '@/platform/call-api'
import type { UploadedMedia } from '@/ui/media/upload-media'
import { supportFetch } from '../feedback/support-fetch'

export const contentReportFetch = (path: string, call?: ApiCall): Promise<unknown> =>
  supportFetch('content_report', path, call)

/**
 * Without a picture `image` is sent as null. The answer is dropped, and a failure reaches the
 * caller.
 */
export async function submitContentReport(content: string, image: UploadedMedia | null): Promise<void> {
  await contentReportFetch('/v1/content-reports', {
    method: 'POST',
    body: { content, image },
    once: true,
  })
}
