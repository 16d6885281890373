/** Enter that was meant as such: not one that ends an input method's composition, and not a held key. */
export function isPlainEnter(event: KeyboardEvent): boolean {
  // Safari reports the composing Enter after the composition has ended, with the code 229.
  return event.key === 'Enter' && !event.isComposing && event.keyCode !== 229 && !event.repeat
}
