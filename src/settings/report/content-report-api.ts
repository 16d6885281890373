import type { UploadedMedia } from '@/ui/media/upload-media'
import { supportFetch } from '../feedback/support-fetch'

export const contentReportFetch = (path: string, init?: RequestInit): Promise<unknown> =>
  supportFetch('content_report', path, init)

export async function submitContentReport(content: string, image: UploadedMedia | null): Promise<void> {
  await contentReportFetch('/v1/content-reports', {
    method: 'POST',
    body: JSON.stringify({ content, image }),
  })
}
