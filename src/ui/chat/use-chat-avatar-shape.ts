/*
 * Returns a function that scales the chat's avatar corners to another avatar size. The theme slots
 * and the stored look are read inside that function, so a caller that runs it while rendering
 * follows later changes.
 */
import { scaledAvatarRadius } from '@/appearance/data/bubbles/avatar-shape'
import { resolveWechatAppearance, WECHAT_APPEARANCE_KEYS } from '@/appearance/data/bubbles/wechat-appearance'
import { useTheme } from '@/core/root/shell-profile'
import { useCharacterLook } from './use-character-look'

/** Avatars outside the chat keep the corners that the user gave them there. */
export function useChatAvatarShape(): (size: number) => string {
  const { resolvedSlots } = useTheme()
  const values = useCharacterLook('wechat.chat')
  return (size) => {
    const look = resolveWechatAppearance(resolvedSlots.value, values.value)
    return scaledAvatarRadius(
      look[WECHAT_APPEARANCE_KEYS.avatarSize],
      look[WECHAT_APPEARANCE_KEYS.avatarRadius],
      size,
    )
  }
}
