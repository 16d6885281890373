/*
 * Reads and writes one widget's part of the shell profile's `extras`. `form.read` derives the
 * settings from the profile, and `save` sends what `form.build` makes of the current extras and a
 * change. Nothing is set locally: new values appear once the profile itself changes. The
 * background setters all go through `save` and so share its `saving` lock.
 */
import { computed, ref } from 'vue'
import { useShell } from '@/core/root/shell-profile'
import type {
  BackgroundFocusPoint,
  WidgetBackgroundChange,
  WidgetBackgroundView,
  WidgetTextTone,
} from '../data/widget-background'
import type { WidgetExtrasPatch } from '../data/widget-settings'

interface WidgetForm<Settings, Change> {
  read: (extras: unknown) => Settings
  build: (extras: unknown, change: Change) => WidgetExtrasPatch
  /** The name of an uploaded picture that has none. */
  fileName: string
}

/**
 * One widget's settings in the shell of the persona. They follow what the server answers; while one
 * change is being saved, others do nothing.
 */
export function useWidgetSettings<
  Settings extends WidgetBackgroundView,
  Change extends WidgetBackgroundChange,
>(form: WidgetForm<Settings, Change>) {
  const { profile, patchShellProfile } = useShell()
  const settings = computed(() => form.read(profile.value?.extras))
  const saving = ref(false)

  // The change comes as a function, so that a call made during another save doesn't even start its
  // upload.
  async function save(change: () => Change | Promise<Change>): Promise<void> {
    if (saving.value) return
    // Set before the first await, so a second call in the same tick already finds it.
    saving.value = true
    try {
      const changed = await change()
      // The extras are read after the change is ready: an upload may take long, and the patch
      // should build on the profile as it is then.
      await patchShellProfile({ extras: form.build(profile.value?.extras, changed) })
    } finally {
      saving.value = false
    }
  }

  // The cast is needed because `Change` may be wider than the background changes that every widget
  // shares.
  const saveBackground = (change: () => WidgetBackgroundChange | Promise<WidgetBackgroundChange>) =>
    save(change as () => Change | Promise<Change>)

  return {
    settings,
    saving,
    save,
    backgroundImageUrl: computed(() => settings.value.backgroundImageUrl),
    backgroundObjectKey: computed(() => settings.value.backgroundObjectKey),
    backgroundTextTone: computed(() => settings.value.backgroundTextTone),
    backgroundPosition: computed(() => settings.value.backgroundPosition),
    uploadBackground: (file: File, textTone: WidgetTextTone, backgroundPosition: BackgroundFocusPoint) =>
      saveBackground(async () => {
        // The upload code is loaded when a picture is first uploaded.
        const { uploadImage } = await import('@/ui/media/upload-image')
        const { url, objectKey } = await uploadImage(file, form.fileName)
        return {
          backgroundImage: {
            backgroundImageUrl: url,
            backgroundObjectKey: objectKey,
            textTone,
            backgroundPosition,
          },
        }
      }),
    clearBackground: () => saveBackground(() => ({ backgroundImage: null })),
    setBackgroundPosition: (backgroundPosition: BackgroundFocusPoint) =>
      saveBackground(() => ({ backgroundPosition })),
  }
}
