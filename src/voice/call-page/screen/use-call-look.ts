/*
 * Computes the ring outline and the CSS variables that style a call from the same appearance as
 * the chat. The theme slots and the character's chosen look are resolved into one computed look,
 * and both results follow from it, so they change when it does. Avatar radii are scaled from the
 * chat's own avatar size to the sizes used here.
 */
import { computed } from 'vue'
import {
  callAvatarRingRadius,
  momentRingRadius,
  scaledAvatarRadius,
} from '@/appearance/data/bubbles/avatar-shape'
import { resolveWechatAppearance, WECHAT_APPEARANCE_KEYS } from '@/appearance/data/bubbles/wechat-appearance'
import { wechatAppearanceCssVars } from '@/appearance/data/bubbles/wechat-appearance-css'
import { isDarkColorScheme } from '@/appearance/data/resolved-slots'
import { useTheme } from '@/core/root/shell-profile'
import { useCharacterLook } from '@/ui/chat/use-character-look'
import { ringPath } from './ring-progress'

const AVATAR = 100
const TOGETHER_AVATAR = 120
const HALO = 18
const RING = { box: 116, stroke: 6, gap: 5 }
const WHITE_SHARE = 0.58

/** The colour, lightened so that it glows on a dark ground. Only plain hex colours can be mixed. */
export function tint(color: string, alpha: number): string {
  // Exactly six hex digits match. Short hex, hex with alpha or a named colour comes back
  // unchanged, so the alpha asked for is not applied to it.
  const channels = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(color)?.slice(1)
  if (!channels) return color
  // Each channel keeps 42% of itself and takes 58% of 255. #FEE500 has 254, 229 and 0, which
  // become 255, 244 and 148.
  const mixed = channels.map((hex) => Math.round(parseInt(hex, 16) * (1 - WHITE_SHARE) + 255 * WHITE_SHARE))
  return `rgba(${mixed.join(', ')}, ${alpha})`
}

/** A call is dressed like the chat that it belongs to. */
export function useCallLook() {
  const { resolvedSlots } = useTheme()
  const chosen = useCharacterLook('wechat.chat')
  const look = computed(() =>
    resolveWechatAppearance(resolvedSlots.value, chosen.value, { renderWarmNightPeer: isDarkColorScheme() }),
  )
  const radiusAt = (size: number) =>
    scaledAvatarRadius(
      look.value[WECHAT_APPEARANCE_KEYS.avatarSize],
      look.value[WECHAT_APPEARANCE_KEYS.avatarRadius],
      size,
    )

  return {
    ring: computed(() => {
      const radius = callAvatarRingRadius(AVATAR, RING.gap, AVATAR, radiusAt(AVATAR))
      // ringPath() reads the radius as a plain number, so "50%" would count as 50 units. A
      // percentage is replaced by the full box size, which ringPath() caps to a circle.
      return ringPath(RING.box, RING.stroke, radius.endsWith('%') ? `${RING.box}px` : radius)
    }),
    style: computed(() => {
      const ring = look.value[WECHAT_APPEARANCE_KEYS.momentRing] || '#FEE500'
      // An empty glow follows the ring colour, which has its own default when empty.
      const glow = look.value[WECHAT_APPEARANCE_KEYS.momentGlow] || ring
      const radius = radiusAt(AVATAR)
      // The chat's variables are spread first, so the call's own values win if a name occurs in
      // both.
      return {
        ...wechatAppearanceCssVars(look.value),
        '--voice-call-avatar-size': `${AVATAR}px`,
        '--voice-call-avatar-radius': radius,
        '--voice-call-together-avatar-size': `${TOGETHER_AVATAR}px`,
        '--voice-call-together-avatar-radius': radiusAt(TOGETHER_AVATAR),
        '--voice-call-ring-box': `${RING.box}px`,
        '--voice-call-ring-half': `${RING.box / 2}px`,
        '--voice-call-halo-radius': momentRingRadius(AVATAR, radius, HALO),
        '--voice-call-ring-prog': tint(ring, 0.52),
        '--voice-call-ring-track': tint(ring, 0.16),
        '--voice-call-glow-soft': tint(glow, 0.28),
        '--voice-call-glow-soft-edge': tint(glow, 0.1),
      }
    }),
  }
}
