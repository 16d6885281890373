/*
 * Keeps the prepared sample, the draft's id and the tuning in session storage under a key for the
 * user, and brings them back through restore. Changes are saved only after restore has dealt with
 * the old entry, and only while the source is idle. On disposal the entry goes, unless the page
 * still lies in a stack.
 */
import { onScopeDispose, watch } from 'vue'
import { sessionUserId } from '@/core/session/access'
import { isDictionary, textOf } from '@/platform/read-values'
import { SessionStorageAdapter } from '@/platform/storage'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { isChatLayout } from '@/shell/navigation/route-entry'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { currentRoute, routeStack } from '@/shell/navigation/route-stack'
import { loadMyCloneMaterialDraft } from '../catalogue/clone-draft'
import { readCloneMaterial } from '../catalogue/clone-material'
import type { CloneDraft } from './use-clone-draft'
import type { CloneSource } from './use-clone-source'
import type { PreviewTuning } from './use-preview-tuning'

interface KeptCloneParts {
  source: CloneSource
  draft: CloneDraft
  tuning: PreviewTuning
}

const PAGE_NAME = 'VoiceUpload'

/**
 * A sample and the voice made from it outlive a reload, and the page itself while others lie above it, such as the
 * shop that sells the cards. They go when the user leaves the page.
 */
export function useKeptClone({ source, draft: { draft, begin }, tuning }: KeptCloneParts) {
  const storage = new SessionStorageAdapter()
  const routeKey = useRouteFrameKey()
  const key = `voice_clone_v1:${sessionUserId.value}`
  const { voiceName, accent, previewText } = tuning
  // Without this, a preset filled in before restore would trigger save with neither draft nor
  // material, and so remove the entry that is about to be read.
  let isWatched = false
  let isLeft = false

  function save(): void {
    // The phase is watched too, so a save skipped during work is made up for when the source comes
    // to rest.
    if (!isWatched || source.phase.value !== 'idle') return
    const draftId = draft.value?.draftId
    const material = source.material.value
    if (!draftId && !material) return storage.removeItem(key)
    const kept = {
      draftId,
      material,
      voiceName: voiceName.value,
      accent: accent.value,
      previewText: previewText.value,
    }
    try {
      storage.setItem(key, JSON.stringify(kept))
    } catch (error) {
      console.warn('[cw-voice] the clone could not be kept', error) // the page itself still holds it
    }
  }

  function read(): Record<string, unknown> | null {
    try {
      // A missing entry is read as the text null and so ends as null, like a broken one.
      const kept: unknown = JSON.parse(storage.getItem(key) ?? 'null')
      return isDictionary(kept) ? kept : null
    } catch {
      return null // not from here
    }
  }

  /** The chat app is one route, with pages of its own. */
  function isPageOpen(): boolean {
    const entry = routeStack.value.find((route) => route.routeKey === routeKey)
    // Outside the chat layout, being in the route stack is enough. Inside it the inner pages
    // decide: the live stack when the route is in front, else the one stored with the entry.
    if (!entry || !isChatLayout(entry)) return entry !== undefined
    const isInFront = currentRoute.value.routeKey === routeKey
    const inner = isInFront ? chatPageStack.value : (entry.wechatInnerStack ?? [])
    return inner.some(({ pageName }) => pageName === PAGE_NAME)
  }

  watch([draft, source.material, source.phase, voiceName, accent, previewText], save)
  onScopeDispose(() => {
    isLeft = true
    if (!isPageOpen()) storage.removeItem(key)
  })

  return {
    async restore(): Promise<void> {
      const kept = read()
      // The user may have been quicker.
      if (!kept || source.phase.value !== 'idle' || source.material.value) return void (isWatched = true)
      const material = isDictionary(kept.material) && readCloneMaterial(kept.material)
      if (material) source.adopt(material)
      const draftId = textOf(kept.draftId)
      try {
        // With no draft only the sample comes back. The finally below still runs, so saving
        // begins.
        if (!draftId) return
        await source.create(async () => {
          const found = await loadMyCloneMaterialDraft(draftId)
          if (!isLeft) begin(found)
        })
        if (isLeft) return
        // A kept name wins over one that begin may have filled in; an empty one changes nothing.
        voiceName.value = textOf(kept.voiceName) || voiceName.value
        const wish = { accent: textOf(kept.accent), previewText: textOf(kept.previewText) }
        if (draft.value?.status === 'READY' && wish.accent) tuning.restore(wish)
      } finally {
        isWatched = true
      }
    },
  }
}
