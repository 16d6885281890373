export interface ReplyChunk {
  kind: 'text' | 'thought' | 'html'
  text: string
}

const THOUGHT = /\[thought\]([\s\S]*?)\[\/thought\]/gi
const HTML = /```html\s*([\s\S]*?)```/gi
const MARK = /\0(\d+)\0/

/** What an answer is made of, in order. A code block within a thought is part of the thought. */
export function splitAssistantReply(reply: string | null | undefined): ReplyChunk[] {
  if (!reply) return []
  const cut: ReplyChunk[] = []
  const keep = (kind: ReplyChunk['kind']) => (_: string, text: string) =>
    `\0${cut.push({ kind, text: text.trim() }) - 1}\0`
  const marked = reply.replaceAll('\0', '').replace(THOUGHT, keep('thought')).replace(HTML, keep('html'))
  // Every second piece is the number between two marks.
  return marked.split(MARK).flatMap((piece, index): ReplyChunk[] => {
    if (index % 2) return cut.slice(Number(piece), Number(piece) + 1)
    return piece.trim() ? [{ kind: 'text', text: piece }] : []
  })
}
