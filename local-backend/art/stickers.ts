/** A round little face with a mood; each sticker is one of these on transparent ground. */
export interface StickerStyle {
  skin: string
  eyes: 'dots' | 'closed' | 'stars' | 'wide' | 'tears'
  mouth: 'smile' | 'open' | 'flat' | 'wave' | 'pout'
  extra?: 'heart' | 'sweat' | 'zzz' | 'flower' | 'spark'
  /** Bobs up and down. */
  animated?: boolean
}

const EYES: Record<StickerStyle['eyes'], string> = {
  dots: '<circle cx="76" cy="96" r="6"/><circle cx="124" cy="96" r="6"/>',
  closed: '<path d="M66 98q10-10 20 0M114 98q10-10 20 0" fill="none" stroke="#3c2a24" stroke-width="5"/>',
  stars:
    '<path d="M76 84l4 8 9 1-7 6 2 9-8-5-8 5 2-9-7-6 9-1zM124 84l4 8 9 1-7 6 2 9-8-5-8 5 2-9-7-6 9-1z" fill="#d98a1f"/>',
  wide: '<circle cx="76" cy="96" r="10" fill="#fff"/><circle cx="124" cy="96" r="10" fill="#fff"/><circle cx="76" cy="96" r="5"/><circle cx="124" cy="96" r="5"/>',
  tears:
    '<circle cx="76" cy="94" r="6"/><circle cx="124" cy="94" r="6"/><path d="M70 106q-6 12 0 16 8-2 0-16zM130 106q6 12 0 16-8-2 0-16z" fill="#8fc3e8"/>',
}

const MOUTHS: Record<StickerStyle['mouth'], string> = {
  smile: 'M84 116q16 14 32 0',
  open: 'M86 114h28q-2 20-14 20t-14-20z',
  flat: 'M88 120h24',
  wave: 'M82 120q6-6 12 0t12 0 12 0',
  pout: 'M88 124q12-12 24 0',
}

const EXTRAS: Record<NonNullable<StickerStyle['extra']>, string> = {
  heart:
    '<path d="M158 40c-8-14-28-4-20 12 4 8 14 14 20 18 6-4 16-10 20-18 8-16-12-26-20-12z" fill="#ef8f8f"/>',
  sweat: '<path d="M148 50q-12 18 0 24 14-4 0-24z" fill="#8fc3e8"/>',
  zzz: '<path d="M142 56h16l-16 18h16M162 34h12l-12 14h12" fill="none" stroke="#8c7bbf" stroke-width="5"/>',
  flower:
    '<g fill="#f4b6b0"><circle cx="54" cy="44" r="9"/><circle cx="70" cy="44" r="9"/><circle cx="62" cy="34" r="9"/><circle cx="62" cy="54" r="9"/></g><circle cx="62" cy="44" r="6" fill="#f5c542"/>',
  spark: '<path d="M156 34l5 15 15 5-15 5-5 15-5-15-15-5 15-5z" fill="#f5c542"/>',
}

export function drawSticker({ skin, eyes, mouth, extra, animated }: StickerStyle): string {
  const bob = animated
    ? '<animateTransform attributeName="transform" type="translate" values="0 0;0 -8;0 0" dur="1s" repeatCount="indefinite"/>'
    : ''
  return `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="240" viewBox="0 0 200 200">
<g stroke-linecap="round" stroke-linejoin="round">${bob}
<ellipse cx="100" cy="104" rx="68" ry="62" fill="${skin}"/>
<ellipse cx="58" cy="114" rx="10" ry="6" fill="#f29c9c" opacity=".6"/><ellipse cx="142" cy="114" rx="10" ry="6" fill="#f29c9c" opacity=".6"/>
<g fill="#3c2a24">${EYES[eyes]}</g>
<path d="${MOUTHS[mouth]}" fill="${mouth === 'open' ? '#c9705c' : 'none'}" stroke="#3c2a24" stroke-width="5"/>
${extra ? EXTRAS[extra] : ''}</g></svg>`
}
