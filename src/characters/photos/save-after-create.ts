import type { DialogOptions } from '@/ui/dialog/use-dialog'

export const REFERENCE_PHOTO_NOT_SAVED_NOTICE: DialogOptions = {
  title: '角色已创建',
  message: '参考图没有保存。可以到编辑资料再传。',
}

/** The character exists already, so a failure is told and never thrown: false when the photos are missing. */
export async function saveReferencePhotosAfterCreate(
  replace: (characterId: string, objectKeys: string[]) => Promise<unknown>,
  characterId: string,
  objectKeys: string[],
): Promise<boolean> {
  if (!objectKeys.length) return true
  if (!characterId) return false
  try {
    await replace(characterId, objectKeys)
    return true
  } catch (error) {
    console.warn('[cw-photos] reference photos not saved', error)
    return false
  }
}
