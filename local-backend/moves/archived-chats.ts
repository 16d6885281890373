import { isRecord, text } from '../http'
import { unzipFile } from './unzip'

export interface ArchivedMessage {
  isOwn: boolean
  text: string
  /** Milliseconds since 1970; 0 when the archive doesn't say. */
  at: number
}

export interface ArchivedChat {
  title: string
  messages: ArchivedMessage[]
}

const ARCHIVE_MAX_BYTES = 256 * 1024 * 1024
const MESSAGE_MAX_LENGTH = 20_000
const CHATS_MAX = 500

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

/** The chats of an exported archive, or of the one file in it that matters. */
export function readArchivedChats(upload: Buffer): ArchivedChat[] {
  const file = unzipFile(upload, 'conversations.json', ARCHIVE_MAX_BYTES) ?? upload
  try {
    return listOf(JSON.parse(file.toString('utf8')))
      .filter(isRecord)
      .slice(0, CHATS_MAX)
      .map((chat) => ({ title: text(chat.title).slice(0, 200), messages: messagesOf(chat) }))
      .filter(({ messages }) => messages.length)
  } catch {
    return []
  }
}

/** A chat is a tree of answers tried again; the newest branch is what was said in the end. */
function messagesOf({ mapping }: Record<string, unknown>): ArchivedMessage[] {
  const nodes = new Map(Object.entries(isRecord(mapping) ? mapping : {}))
  const messages: ArchivedMessage[] = []
  for (let id = 'root'; nodes.has(id);) {
    const node = nodes.get(id)
    nodes.delete(id) // a tree that leads back into itself ends here
    if (!isRecord(node)) break
    if (isRecord(node.message)) messages.push(...readMessage(node.message))
    id = text(listOf(node.children).at(-1))
  }
  return messages
}

function readMessage({ fragments, inserted_at: insertedAt }: Record<string, unknown>): ArchivedMessage[] {
  const at = Date.parse(text(insertedAt)) || 0
  return listOf(fragments)
    .filter(isRecord)
    .flatMap(({ type, content }) => {
      const said = text(content).slice(0, MESSAGE_MAX_LENGTH)
      const isSaid = type === 'REQUEST' || type === 'RESPONSE'
      return isSaid && said ? [{ isOwn: type === 'REQUEST', text: said, at }] : []
    })
}
