/*
 * Keeps the list of wallpapers and the one in use at a surface or chat, and lets the user apply,
 * upload and remove them. Loading fetches the list and the selection together. Reads and applies
 * draw numbers from one counter, `latest`, and an answer is shown while its number is still the
 * highest, so slow answers can't replace newer ones. A new target or identity empties the
 * selection and loads again.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { onImageReviewReverted } from '@/core/notices/image-review-reverted'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { useLoad } from '@/ui/loading/use-load'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImage } from '@/ui/media/pick-image'
import { uploadImage } from '@/ui/media/upload-image'
import { resolveConversationBackground } from '../data/conversation-background'
import type { Wallpaper } from '../data/theme-records'
import { applyToConversation, applyToSurface, takeOffEverySurface } from './apply-wallpaper'
import {
  currentWallpaperId,
  NO_WALLPAPER,
  surfaceSelection,
  type WallpaperSelection,
  type WallpaperTarget,
} from './wallpaper-selection'

/** The library, and what of it is in use at `target`. */
export function useWallpapers(target: () => WallpaperTarget) {
  const library = useThemeLibrary()
  const chat = useWechat()
  const { characterId, virtualAccountId } = useEffectiveMask()
  /** Undefined until it is known what is in use there. */
  const selection = shallowRef<WallpaperSelection>()
  const errorText = ref('')
  const isUploading = ref(false)
  let isRemoving = false
  /** Only the answer to the latest wish is shown. */
  let latest = 0
  const stored = useLoad<readonly Wallpaper[]>(async () => {
    // Fails as a whole when either request does; `loadSelection` puts its own result in place.
    const [wallpapers] = await Promise.all([library.listWallpapers(), loadSelection()])
    return wallpapers
  })
  const wallpapers = computed(() => stored.data.value ?? [])

  async function readSelection(): Promise<WallpaperSelection> {
    const { surface, conversationLocalId } = target()
    const character = characterId.value
    if (!character) return NO_WALLPAPER
    if (surface) return surfaceSelection(await library.getBackgroundPreference(surface, character))
    if (!virtualAccountId.value) return NO_WALLPAPER
    // Without a surface the target has to name a chat, on which the `!` below relies.
    const shown = await resolveConversationBackground({
      themeLibrary: library,
      wechat: chat,
      characterId: character,
      virtualAccountId: virtualAccountId.value,
      conversationLocalId: conversationLocalId!,
    })
    const isOwn = shown.source === 'scoped'
    // The id of an inherited picture is left out, since it isn't this chat's own choice.
    return {
      wallpaperId: isOwn ? shown.wallpaperId : null,
      imageUrl: shown.imageUrl || null,
      inherited: !isOwn,
      source: shown.source,
    }
  }

  async function loadSelection(): Promise<void> {
    const request = ++latest
    errorText.value = ''
    const read = await readSelection()
    // If this read drew 1 and an apply then drew 2, the read is dropped here.
    if (request === latest) selection.value = read
  }

  async function apply(wallpaperId: string | null): Promise<void> {
    const character = characterId.value
    if (!character) {
      errorText.value = '请先配置当前身份'
      return
    }
    const request = ++latest
    const isLatest = () => request === latest
    // Read before the wait, so that a later change of target can't send the wallpaper elsewhere.
    const { surface, conversationLocalId } = target()
    errorText.value = ''
    try {
      const applied = surface
        ? await applyToSurface(surface, character, wallpaperId)
        : await applyToConversation(character, conversationLocalId!, wallpaperId, isLatest)
      // Null comes from a chat whose choice was overtaken.
      if (applied && isLatest()) selection.value = applied
    } catch (error) {
      if (isLatest()) errorText.value = errorSentence(error)
    }
  }

  async function upload(): Promise<void> {
    if (isUploading.value) return
    // Follows the step that is under way, so that a failure is told in words that fit it.
    let fallback = '图片无法读取，请换一张图片'
    isUploading.value = true
    try {
      const file = await pickImage({ source: 'prompt', targetBytes: 2 * 1024 * 1024, maxEdge: 2048 })
      if (!file) return
      fallback = '图片上传失败，请换一张图片'
      const { url, objectKey } = await uploadImage(file, 'wallpaper')
      // 'sea.night.jpg' becomes 'sea.night'; '.jpg' leaves nothing and gets the usual name.
      const displayName = file.name.replace(/\.[^.]*$/, '') || '我的壁纸'
      const { id } = await library.registerWallpaper({ displayName, imageUrl: url, objectKey })
      // Awaited before `apply`, which then draws the higher number, so this load can't put the
      // former selection back.
      await stored.load()
      await apply(id)
    } catch (error) {
      errorText.value = imagePickErrorText(error, fallback)
    } finally {
      isUploading.value = false
    }
  }

  /** `confirm` is told who uses it. */
  async function remove(
    { id, imageUrl }: Wallpaper,
    confirm: (affected: { name: string }[]) => Promise<boolean>,
  ) {
    if (isRemoving) return
    isRemoving = true
    try {
      if (!(await confirm(await library.wallpaperImpact(id)))) return
      await library.deleteWallpaper(id)
      // `apply` turns its own failure into a message, so the removal goes on even then.
      if (selection.value?.wallpaperId === id) await apply(null)
      if (characterId.value) await takeOffEverySurface(characterId.value, imageUrl)
      await stored.load()
    } catch (error) {
      errorText.value = errorSentence(error)
    } finally {
      isRemoving = false
    }
  }

  watch([target, characterId, virtualAccountId], () => {
    // Otherwise the former target's wallpaper would look chosen until the answer comes.
    selection.value = undefined
    void stored.load()
  })
  onImageReviewReverted(() => void stored.load())

  return {
    stored,
    wallpapers,
    errorText,
    isUploading,
    currentId: computed(
      () => selection.value && currentWallpaperId(selection.value, !target().surface, wallpapers.value),
    ),
    apply,
    upload,
    remove,
  }
}
