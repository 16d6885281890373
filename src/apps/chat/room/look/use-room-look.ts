/*
 * Turns the user's theme and the character's own look into what the room's template needs:
 * classes, CSS variables, icons and the background. Everything is computed from reactive sources,
 * so a change of theme, colour scheme or picture passes through without a reload. It has to be
 * called within a scope, because it subscribes to display changes and sets up the background's
 * watchers.
 */
import { computed, onScopeDispose, ref } from 'vue'
import { bubbleLayoutById } from '@/appearance/data/bubbles/bubble-layouts'
import { resolveWechatAppearance, WECHAT_APPEARANCE_KEYS } from '@/appearance/data/bubbles/wechat-appearance'
import { wechatAppearanceCssVars } from '@/appearance/data/bubbles/wechat-appearance-css'
import { isDarkColorScheme } from '@/appearance/data/resolved-slots'
import { useTheme } from '@/core/root/shell-profile'
import { onDisplayModeApplied } from '@/platform/display/color-scheme'
import { migrateSendIconValues, wechatPageAppearanceCssVars } from '@/ui/chat/page-appearance'
import { useCharacterLook } from '@/ui/chat/use-character-look'
import type { RoomConversation } from '../contracts'
import './over-wallpaper.css'
import { useRoomBackground } from './use-room-background'

/** How the user has dressed the chat: bubbles, avatars, icons and what lies behind them. */
export function useRoomLook(room: RoomConversation, isFrontChat: () => boolean) {
  const { resolvedSlots } = useTheme()
  const background = useRoomBackground(room, isFrontChat)
  const chatValues = useCharacterLook('wechat.chat')
  const pageValues = useCharacterLook('wechat.page')

  const isDark = ref(isDarkColorScheme())
  // The scheme is copied into a ref so that the look below is computed again when it changes; the
  // function that the subscription returns runs when the scope ends.
  onScopeDispose(onDisplayModeApplied(() => (isDark.value = isDarkColorScheme())))

  const chatLook = computed(() =>
    resolveWechatAppearance(resolvedSlots.value, chatValues.value, { renderWarmNightPeer: isDark.value }),
  )
  const layout = computed(() => bubbleLayoutById(chatLook.value[WECHAT_APPEARANCE_KEYS.layout]))
  const icons = computed(() => migrateSendIconValues(pageValues.value))

  return {
    background: background.url,
    icons,
    layout,
    layoutClasses: computed(() => {
      // At most one of the avatar classes and one of the tail classes is set; other values of the
      // layout set none.
      const { avatar, flatten, tail } = layout.value
      return {
        'wechat-chat-room--wallpaper': background.url.value !== '',
        'wechat-chat-room--bubble-stacked': avatar === 'stack',
        'wechat-chat-room--avatar-side': avatar === 'side',
        'wechat-chat-room--avatar-none': avatar === 'none',
        'wechat-chat-room--bubble-flatten': flatten,
        'wechat-chat-room--bubble-tail-start': tail === 'side-start',
        'wechat-chat-room--bubble-tail-end': tail === 'bottom-end',
      }
    }),
    style: computed(() => {
      const { barePageBg } = layout.value
      // An empty url may only mean that the answer is still on its way, so the layout's plain
      // colour waits for `isReady`; otherwise it could flash up before a picture.
      const isBare = barePageBg !== '' && background.isReady.value && !background.url.value
      // The plain colour comes last so that it wins over the same variable from the sets before
      // it; spreading false adds nothing.
      return {
        ...wechatAppearanceCssVars(chatLook.value),
        ...wechatPageAppearanceCssVars(icons.value),
        ...(isBare && { '--wechat-chat-bg': barePageBg }),
      }
    }),
  }
}

export type RoomLook = ReturnType<typeof useRoomLook>
