/** Cuts a text to its limit, and no character in two. */
export function cutText(text: string, limit = Infinity): string {
  return text.length > limit ? text.slice(0, limit).replace(/[\uD800-\uDBFF]$/, '') : text
}

/**
 * Listeners of a text field (`v-on`). What an input method is still composing isn't taken, so that neither
 * the limit nor a trim disturbs it.
 */
export function typedText(take: (text: string) => void, limit?: () => number) {
  function read({ target }: Event): void {
    const field = target as HTMLInputElement | HTMLTextAreaElement
    const text = cutText(field.value, limit?.())
    if (text !== field.value) field.value = text
    take(text)
  }
  return {
    input: (event: Event) => {
      if (!(event as InputEvent).isComposing) read(event)
    },
    compositionend: read,
  }
}
