/*
 * Opens profiles and posts through the shell, and goes back by the nearest provided handler or
 * else by the shell's own way.
 */
import { inject, provide } from 'vue'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { X_APP_ID } from './data/feed-actions'

const BACK = 'xGoBack'

/** The shell's tabs lead back to the feed before they lead out. */
export function provideXBack(back: () => void): void {
  provide(BACK, back)
}

export function useXNavigation() {
  const { navigate, goBack } = useShellNavigation()
  // Vue returns this default function uncalled, since it isn't marked as a factory.
  const back = inject(BACK, () => goBack())
  return {
    back,
    openBlogger(bloggerId: string | null | undefined): void {
      // An id of blanks counts as missing and gets the toast.
      const id = bloggerId?.trim()
      if (id) navigate(X_APP_ID, 'BloggerProfile', { bloggerId: id })
      else showCwGlobalToast('缺少博主信息，无法打开主页')
    },
    openPost(postId: string): void {
      if (postId) navigate(X_APP_ID, 'PostDetail', { postId })
    },
  }
}
