import { watch } from 'vue'
import { getActingCharacterId } from '@/core/session/acting-identity'
import { sessionUserId } from '@/core/session/access'
import { fetchMyBlogger } from './x-api'
import type { XBlogger } from './x-records'

let lookup: Promise<string | null> | null = null

export function resetMyBloggerIdCache(): void {
  lookup = null
}
// Another identity has another account.
watch([sessionUserId, getActingCharacterId], resetMyBloggerIdCache, { flush: 'sync' })

/** One request for all who ask; nothing found is asked again. */
export function getMyBloggerId(): Promise<string | null> {
  if (lookup) return lookup
  const asked = fetchMyBlogger().then((blogger) => blogger?.bloggerId ?? null)
  lookup = asked
  const forget = (): void => {
    if (lookup === asked) lookup = null
  }
  asked.then((id) => id ?? forget(), forget)
  return asked
}

/** For the pages that are nothing without it. */
export async function loadMyProfile(): Promise<XBlogger> {
  const own = await fetchMyBlogger()
  if (!own) throw new Error('无法加载个人主页')
  return own
}
