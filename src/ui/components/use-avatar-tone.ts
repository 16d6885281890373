/*
 * Binds the avatar colour functions to the theme's current visual style, so that callers pass just
 * a seed.
 */
import { computed } from 'vue'
import {
  avatarCardBackground,
  avatarFaceTone,
  avatarSoftBackground,
  unspecifiedAvatarTone,
} from '@/core/avatar-tones'
import { useTheme } from '@/core/root/shell-profile'
import './avatar-tone.css'

type Seed = string | null | undefined

/** Colours of somebody without a picture, in the look of the current theme. */
export function useAvatarTone() {
  const { getSlot } = useTheme()
  const visualStyle = computed(() => getSlot('system.visual.style'))
  return {
    visualStyle,
    // The style is read at the time of the call, so a template or computed that calls this is
    // updated when the theme changes.
    face: (seed: Seed) => avatarFaceTone(seed, visualStyle.value),
    soft: (seed: Seed) => avatarSoftBackground(seed, visualStyle.value),
    card: (seed: Seed) => avatarCardBackground(seed, visualStyle.value),
    unspecified: unspecifiedAvatarTone,
  }
}
