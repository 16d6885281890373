/*
 * Drives the page that makes a new sticker pack or edits an existing one. The item list and the
 * cropper share its object addresses, its saving flag and its one error text. Saving first
 * collects pending input, then uploads new pictures, sends the pack and leaves the page. A new
 * pack that is left unsaved is kept in `begun` for the next visit; an edit is not.
 */
import { computed, onBeforeUnmount, ref, watch } from 'vue'
import { readableErrorText } from '@/characters/data/readable-error-text'
import { isStillThem, stateOf } from '@/core/session/forgetting'
import { useDialog } from '@/ui/dialog/use-dialog'
import { setStickerPackReturnTarget } from '../../data/sticker-panel-return'
import { clipStickerText } from '../data/sticker-limits'
import type { StickerPack, StickerPackInput } from '../data/sticker-records'
import { createStickerUploads } from '../sticker-uploads'
import { useStickerPacks } from '../data/use-sticker-packs'
import { useLeaveWhenDone } from '../use-leave-when-done'
import { captureInputs } from './capture-inputs'
import {
  canSaveItems,
  defaultPackTitle,
  itemsOfPack,
  withPreview,
  type StickerPackEditorItem,
} from './pack-items'
import { useItemCrop } from './use-item-crop'
import { useObjectUrls } from './use-object-urls'
import { usePackItems } from './use-pack-items'

export interface PackEditorProps {
  mode: 'create' | 'edit'
  packId?: string
  initialPack?: StickerPack
}

const SAVE_FAILED = '保存失败，请重试'

/** A new pack that was left half-made. */
const begun = stateOf<{ title: string; items: StickerPackEditorItem[] } | null>('user', () => null)

export function usePackEditor(props: PackEditorProps) {
  const store = useStickerPacks()
  const { rememberPage } = useLeaveWhenDone()
  const { confirm } = useDialog()
  const urls = useObjectUrls()

  const title = ref('')
  const errorText = ref('')
  const isSaving = ref(false)
  let isSaved = false
  const say = (text: string): void => void (errorText.value = text)

  const { items, isPicking, pick, remove, reset } = usePackItems(urls, () => isSaving.value, say)
  const {
    crop,
    open: openCrop,
    take: takeCrop,
    close: closeCrop,
  } = useItemCrop(items, urls, () => isSaving.value, say)
  const canSave = computed(() => !isSaving.value && !crop.value && canSaveItems(items.value))

  watch(
    () => props.initialPack,
    (pack) => {
      // The pack may arrive after the page has been set up, and each new one replaces what is
      // being edited. The crop is closed first because its item is about to go.
      if (props.mode !== 'edit' || !pack) return
      closeCrop()
      reset(itemsOfPack(pack))
      title.value = pack.title
    },
    { immediate: true },
  )
  if (props.mode === 'create') {
    title.value = begun.value?.title || defaultPackTitle(store.userPacks.value.map((pack) => pack.title))
    // The addresses of the earlier page were revoked when it went, so picked files get new ones
    // here.
    items.value = (begun.value?.items ?? []).map((item) => withPreview(item, urls))
    const isStillHere = isStillThem('user')
    onBeforeUnmount(() => {
      // After a save the draft must stay empty, or the next new pack would begin with stickers
      // already saved.
      if (isStillHere()) begun.value = isSaved ? null : { title: title.value, items: items.value }
    })
  }

  async function askToRemove({ clientId }: StickerPackEditorItem): Promise<void> {
    if (isSaving.value) return
    const isSure = await confirm({
      title: '删除这个表情？',
      confirmText: '删除',
      cancelText: '取消',
      variant: 'danger',
    })
    // Asked again because a save may have begun while the dialog was open.
    if (isSure && !isSaving.value) remove(clientId)
  }

  async function readInput(uploads: ReturnType<typeof createStickerUploads>): Promise<StickerPackInput> {
    const stickers: StickerPackInput['stickers'] = []
    // One after the other: a slow line carries only one picture at a time.
    for (const { stickerId, file, width, height, isAnimated, semanticText } of items.value) {
      // A sticker already in the pack goes by its id and is not uploaded again. Both kinds are
      // pushed to one list, which keeps the order on the page.
      if (stickerId) stickers.push({ stickerId })
      else if (file && width && height) {
        stickers.push(await uploads.add({ file, width, height, isAnimated }, semanticText, 'sticker'))
      } else throw new Error('部分图片无法读取尺寸，请移除后重新添加')
    }
    // The title is cut to six characters, and a blank one gets the default name.
    return { title: clipStickerText(title.value) || '我的表情', stickers }
  }

  async function send(input: StickerPackInput): Promise<StickerPack> {
    if (props.mode === 'create') return store.createUserStickerPack(input)
    const packId = props.packId?.trim()
    if (!packId) throw new Error('缺少表情包 ID')
    return store.updateUserStickerPack(packId, input)
  }

  async function save(): Promise<void> {
    if (isSaving.value) return
    // A caption may still be held by the input method, so this must come before `canSave` is read.
    // If two calls wait here, the first sets `isSaving`, which makes `canSave` false for the
    // second.
    await captureInputs()
    if (!canSave.value) return
    isSaving.value = true
    say('')
    const leave = rememberPage()
    const uploads = createStickerUploads()
    try {
      const pack = await send(await readInput(uploads))
      // Set before leaving, because the unmount hook reads it to decide about the draft.
      isSaved = true
      if (props.mode === 'create') begun.value = null
      setStickerPackReturnTarget(pack.id)
      leave()
    } catch (error) {
      // Reset on failure only: after a success the page stays locked while it closes.
      isSaving.value = false
      say(readableErrorText(error, { fallback: SAVE_FAILED }) || SAVE_FAILED)
      await uploads.dropAfter(error)
    }
  }

  return {
    title,
    errorText,
    items,
    isPicking,
    isSaving,
    canSave,
    pick,
    askToRemove,
    crop,
    openCrop,
    takeCrop,
    closeCrop,
    save,
  }
}
