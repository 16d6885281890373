/*
 * Lets the user rearrange a dock without touching the saved one until they save. The copy is
 * filled from the shell, changed by adding, removing and moving, checked, and then sent as a
 * patch. Whether something is unsaved is found by comparing copy and saved state, not by a flag.
 * The same comparison decides whether a change from elsewhere may replace the copy.
 */
import { computed, readonly, ref, watch } from 'vue'
import { resolveDockShowLabels } from '@/appearance/data/app-icon-styling'
import { errorSentence } from '@/core/error-sentence'
import { useMe } from '@/core/root/session-lifecycle'
import { useShell } from '@/core/root/shell-profile'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

/** Beside the way to the first screen, which is always there. */
export const DOCK_MAX_APPS = 4

const NOT_SAVED = '保存失败，请重试'

/** A working copy of the current persona's dock. */
export function useDockLayout() {
  const { apps, dockAppIds, profile, visibleApps, loadShell, patchShellProfile } = useShell()
  const { user } = useMe()

  const appIds = ref<readonly string[]>([])
  const showLabels = ref(false)
  const saving = ref(false)
  const error = ref('')

  const savedLabels = computed(() => resolveDockShowLabels(profile.value?.extras))
  const isAvailable = (id: string) => visibleApps().some(({ appId }) => appId === id)
  const isChanged = computed(() => !isShown(dockAppIds.value, savedLabels.value))
  const isFull = computed(() => appIds.value.length >= DOCK_MAX_APPS)

  // Joining the ids makes their order count: 'chat,people' differs from 'people,chat'. The
  // computed above may name this constant early because it runs only when read.
  const isShown = (ids: readonly string[], labels: boolean) =>
    appIds.value.join() === ids.join() && showLabels.value === labels
  // Filtered first, then cut, so an app that is gone doesn't use up one of the four places.
  const editable = (ids: readonly string[]) => ids.filter(isAvailable).slice(0, DOCK_MAX_APPS)

  function sync(): void {
    appIds.value = editable(dockAppIds.value)
    showLabels.value = savedLabels.value
  }

  function add(id: string): void {
    error.value = ''
    // A full dock or a second copy of an app is passed over without an error.
    if (!isFull.value && !appIds.value.includes(id)) appIds.value = [...appIds.value, id]
  }

  function remove(id: string): void {
    error.value = ''
    appIds.value = appIds.value.filter((each) => each !== id)
  }

  function move(index: number, step: -1 | 1): void {
    const moved = [...appIds.value]
    const [id] = moved.splice(index, 1)
    // The target counts in the list without the moved app. Of four apps, moving index 2 by 1 gives
    // 3, the length of the remaining list, so it goes to the end.
    const target = index + step
    // Leaves before the copy is assigned, so a move past either end or from an empty place has no
    // effect.
    if (id === undefined || target < 0 || target > moved.length) return
    moved.splice(target, 0, id)
    appIds.value = moved
  }

  async function patch(ids: readonly string[] | null, success: string): Promise<boolean> {
    if (saving.value) return false
    saving.value = true
    error.value = ''
    try {
      // The label switch goes along even with a reset, where null stands in place of the ids.
      const extras = { dockAppIds: ids, dockShowLabels: showLabels.value }
      // An empty result is turned into an error, so it takes the same way as a rejected request
      // and no success is announced.
      if (!(await patchShellProfile({ extras }))) throw new Error(NOT_SAVED)
      showCwGlobalToast(success)
      return true
    } catch (failure) {
      error.value = errorSentence(failure, NOT_SAVED)
      return false
    } finally {
      saving.value = false
    }
  }

  async function save(): Promise<void> {
    // Checked again although `add` keeps the limit: an app in the copy may have become unavailable
    // since.
    const problem = dockProblem(appIds.value, isAvailable)
    if (problem) error.value = problem
    else await patch(appIds.value, 'Dock 已更新')
  }

  /** The server knows the dock that everybody begins with. */
  async function reset(): Promise<void> {
    // Relies on the patch having renewed the shell's saved dock by now. After a failure the copy
    // stays as the user left it.
    if (await patch(null, '已恢复默认应用列表')) sync()
  }

  async function start(): Promise<void> {
    const maskId = user.value?.activeMaskCharacterId
    try {
      // Loads only when the shell has no apps yet and a persona is known; otherwise the copy is
      // filled at once from what is there.
      if (!apps.value.length && maskId) await loadShell(maskId)
      sync()
    } catch (failure) {
      error.value = errorSentence(failure, '加载失败，请重试')
    }
  }
  void start()
  // A dock changed elsewhere shows here too, unless that would undo what the user is doing.
  watch([dockAppIds, savedLabels], (_saved, [formerIds, formerLabels]) => {
    // The copy is compared with the former saved state, because the new one is already in place.
    // If they match, the user had changed nothing and the copy may follow.
    if (isShown(editable(formerIds), formerLabels)) sync()
  })

  return {
    appIds: readonly(appIds),
    showLabels,
    saving: readonly(saving),
    error: readonly(error),
    isChanged,
    isFull,
    add,
    remove,
    move,
    save,
    reset,
  }
}

/** What keeps these apps from being a dock; empty when nothing does. */
export function dockProblem(ids: readonly string[], isAvailable: (id: string) => boolean): string {
  if (ids.length > DOCK_MAX_APPS) return 'Dock 最多显示 4 个应用'
  for (const [index, id] of ids.entries()) {
    if (!isAvailable(id)) return 'Dock 中包含不可用应用，请重新选择'
    // indexOf gives the first place of an id: in a, b, a the last one stands at 2 but is found at
    // 0, so it is a repeat.
    if (ids.indexOf(id) < index) return 'Dock 中不能重复添加同一个应用'
  }
  return ''
}
