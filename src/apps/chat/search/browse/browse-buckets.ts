/** The kinds of messages that can be looked through, in the order of the menu. */
export const BROWSE_BUCKETS = [
  { id: 'date', label: '日期', icon: 'ph-calendar-blank' },
  { id: 'image', label: '图片', icon: 'ph-image' },
  { id: 'voice', label: '语音', icon: 'ph-waveform' },
  { id: 'trade', label: '交易', icon: 'ph-arrows-left-right' },
] as const

export type BrowseBucket = (typeof BROWSE_BUCKETS)[number]['id']
