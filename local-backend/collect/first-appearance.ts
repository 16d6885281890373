/** How an entry lies in the notebook until its owner decorates it: each kind of paper has its tape. */
const LOOKS = [
  { paperColorHex: '#FFFDF8', tapeStyle: 'grid', tapeColorHex: '#EDB9B9', tapePosition: 'top-center' },
  { paperColorHex: '#FBE9E4', tapeStyle: 'torn', tapeColorHex: '#F3D98B', tapePosition: 'top-left' },
  { paperColorHex: '#FFFDF8', tapeStyle: 'plain', tapeColorHex: '#E8D8C2', tapePosition: 'top-center' },
  { paperColorHex: '#F3F7EC', tapeStyle: 'floral', tapeColorHex: '#C3D6B5', tapePosition: 'top-right' },
  { paperColorHex: '#FFFDF8', tapeStyle: 'torn', tapeColorHex: '#C6DBE7', tapePosition: 'top-left' },
]

export function firstAppearance(entriesBefore: number): Record<string, unknown> {
  return { ...LOOKS[entriesBefore % LOOKS.length] }
}
