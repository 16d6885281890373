import { errorSentence } from '@/core/error-sentence'
import { detectPlatformRuntime } from '@/platform/bridge'
import { externalUrlOpenTiming, openExternalWindow } from '@/platform/external-links'
import { openOrCopy } from '@/settings/about/open-or-copy'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { requestPostTaskPageHandoff } from './post-reward-api'

/** Opens a task's page outside. A browser only allows the window while the tap counts, so it comes first. */
export async function openTaskPage(campaignKey: string): Promise<void> {
  const needsWindow = externalUrlOpenTiming(detectPlatformRuntime()) === 'preopen_window'
  const opened = needsWindow ? openExternalWindow() : null
  try {
    const url = await requestPostTaskPageHandoff(campaignKey)
    if (url && opened?.load(url)) return
    opened?.close()
    if (url) await openOrCopy(url)
    else showCwGlobalToast('暂无链接')
  } catch (error) {
    opened?.close()
    showCwGlobalToast(errorSentence(error, '暂时无法打开页面'))
  }
}
