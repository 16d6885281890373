/*
 * Leads the user through choosing a place once it is known whom to meet, and holds the list, the
 * selected key and the draft being edited. Opening the selection loads the list; the editor
 * returns to the selection or the manager, wherever it was opened from. The pending create in the
 * store drives this: its arrival opens the selection and its end discards a list still loading. A
 * sequence number decides which load may write.
 */
import { onBeforeUnmount, ref, shallowRef, watch, type Ref } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { useJianmian } from '@/core/root/use-jianmian'
import type { MeetScene, MeetTarget } from '../data/meet-records'
import type { MeetStatus } from '../data/meet-state'
import { SCENE_LIST_LIMIT, UNSPECIFIED_SCENE } from '../scenes/scene-library'
import type { MeetLayoutView } from './meet-views'

/** With one of these there is a meeting, so that no place is to be chosen any more. */
export const BEGUN: readonly MeetStatus[] = ['active', 'ended', 'history', 'loading_history']

/**
 * Starting values for the editor. A null `sceneId` means a place that doesn't exist yet.
 */
interface SceneDraft {
  sceneId: string | null
  initialName: string
  initialDescription: string
  initialImageObjectKey: string | null
  initialImageUrl: string | null
}

const NEW_PLACE: SceneDraft = {
  sceneId: null,
  initialName: '',
  initialDescription: '',
  initialImageObjectKey: null,
  initialImageUrl: null,
}

/** Where to meet, between choosing whom and beginning. */
export function usePlaceChoice(view: Ref<MeetLayoutView>, leaveApp: () => void) {
  const { state, actions } = useJianmian()
  const selectedKey = ref(UNSPECIFIED_SCENE)
  const items = shallowRef<MeetScene[]>([])
  const errorText = ref('')
  const isLoading = ref(false)
  const edited = shallowRef<SceneDraft>(NEW_PLACE)
  let returnTo: 'select' | 'manage' = 'select'
  let sequence = 0
  // The load of the open selection, handed to whoever asks for it again.
  let loading: Promise<void> = Promise.resolve()

  function showMain(): void {
    selectedKey.value = UNSPECIFIED_SCENE
    view.value = 'main'
  }

  async function load(): Promise<void> {
    const own = ++sequence
    // Kept to tell a meeting that began during the load from a status that was there before it.
    const { status } = state.value
    try {
      const page = await actions.listScenes({ limit: SCENE_LIST_LIMIT, offset: 0 })
      // An overtaken load writes nothing, not even the loading flag.
      if (own !== sequence) return
      items.value = page.items
    } catch (error) {
      if (own !== sequence) return
      errorText.value = friendlyErrorText(error, { fallback: '地点列表加载失败' })
    }
    isLoading.value = false
    const now = state.value
    // The status must have changed meanwhile: one that was `active` before and after doesn't close
    // the selection.
    const hasBegun = now.status !== status && BEGUN.includes(now.status)
    if (view.value === 'scene-select' && now.pendingCreate && hasBegun) showMain()
  }

  function openSelection(): Promise<void> {
    // Makes opening repeatable: the watcher on the pending create may ask again after `begin` has,
    // without a second request.
    if (view.value === 'scene-select') return loading
    items.value = []
    errorText.value = ''
    isLoading.value = true
    view.value = 'scene-select'
    return (loading = load())
  }

  function begin(target: MeetTarget, labelNames: string[] | undefined): void {
    selectedKey.value = UNSPECIFIED_SCENE
    actions.beginPendingCreate({ target, entry: 'external', ...(labelNames && { labelNames }) })
    void openSelection()
  }

  function cancel(): void {
    // Read before clearing, because the entry goes with the pending create. One that came from
    // outside leaves the app altogether.
    const entry = state.value.pendingCreate?.entry
    showMain()
    actions.clearPendingCreate()
    if (entry === 'external') leaveApp()
  }

  function edit(scene: MeetScene | null, from: 'select' | 'manage'): void {
    returnTo = from
    edited.value = scene
      ? {
          sceneId: scene.sceneId,
          initialName: scene.name,
          initialDescription: scene.description,
          initialImageObjectKey: scene.imageObjectKey,
          initialImageUrl: scene.imageUrl,
        }
      : NEW_PLACE
    view.value = 'scene-edit'
  }

  function leaveEditor(): void {
    // Going back to the selection loads the list again, so a place just saved can appear in it.
    if (returnTo === 'select') void openSelection()
    else view.value = 'scene-manage'
  }

  function saved({ sceneId }: { sceneId: string }): void {
    selectedKey.value = sceneId
    leaveEditor()
  }

  // Views that a new or changed pending create doesn't replace with the selection.
  const CHOOSING: readonly MeetLayoutView[] = ['scene-manage', 'scene-edit', 'scene-select', 'session-title']
  watch(
    () => state.value.pendingCreate,
    (now, before) => {
      // Resets when a pending create appears or ends. A change from one to another keeps the
      // selected place.
      if (!now || !before) selectedKey.value = UNSPECIFIED_SCENE
      if (now && !CHOOSING.includes(view.value)) void openSelection()
      if (now) return
      // Overtakes the load still under way. That load then returns early, which is why the loading
      // flag is cleared here.
      sequence += 1
      isLoading.value = false
    },
  )
  // An answer that comes after unmounting is ignored.
  onBeforeUnmount(() => (sequence += 1))

  return {
    selectedKey,
    items,
    errorText,
    isLoading,
    edited,
    showMain,
    openSelection,
    begin,
    cancel,
    edit,
    leaveEditor,
    saved,
  }
}
