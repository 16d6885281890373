/*
 * Fetches the wording of one scene's dialog and checks the untyped answer field by field before
 * handing it on.
 */
import { isDictionary, textOf, trimmedText } from '@/platform/read-values'
import { batteryStoreFetch } from './battery-store-http'

/** A dialog that the server words. */
export interface ClientDialog {
  sceneId: string
  title: string
  body: string
  primaryText: string
  primaryAction: string
  secondaryText: string
  secondaryAction: string
}

/** Null when the server has no words for the scene. */
export async function getClientDialog(sceneId: string): Promise<ClientDialog | null> {
  // Encoding keeps a slash or question mark in the id within its path segment.
  const path = `/v1/client-dialogs/${encodeURIComponent(sceneId)}`
  // A refused request rejects; null is kept for an answer without usable words.
  const { dialog } = await batteryStoreFetch<{ dialog?: unknown }>(path)
  if (!isDictionary(dialog)) return null
  const [title, body] = [trimmedText(dialog.title), trimmedText(dialog.body)]
  // Title and body are both required, whereas the button fields never lead to null.
  if (!title || !body) return null
  return {
    sceneId: typeof dialog.sceneId === 'string' ? dialog.sceneId : sceneId,
    title,
    body,
    primaryText: textOf(dialog.primaryText),
    primaryAction: textOf(dialog.primaryAction),
    secondaryText: textOf(dialog.secondaryText),
    secondaryAction: textOf(dialog.secondaryAction),
  }
}
