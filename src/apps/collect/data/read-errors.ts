/**
 * Gives the text of anything thrown and recognises two refusals by the server, either by the
 * error's code or by words in its message.
 */
export function textOfError(error: unknown): string {
  return error instanceof Error ? error.message : String(error)
}

export function isCollectOrderInvalidError(error: unknown): boolean {
  return speaksOf(error, 'collection_order_invalid', '排序无效')
}

export function isCollectCursorInvalidError(error: unknown): boolean {
  return speaksOf(error, 'collection_cursor_invalid', '翻页无效')
}

function speaksOf(error: unknown, code: string, text: string): boolean {
  const message = textOfError(error)
  return (
    (error as { code?: unknown } | null)?.code === code || message.includes(text) || message.includes(code)
  )
}
