/*
 * Keeps the unsaved name and description of a place in local storage, one entry per user, persona
 * and scene. Saving, reading and clearing build their key from the same owner, so a draft is found
 * again only with the ids it was saved under. Storage errors don't reach the caller; they become
 * null or false.
 */
import { isDictionary } from '@/platform/read-values'
import { LocalStorageAdapter } from '@/platform/storage'

export const SCENE_NAME_MAX = 40
export const SCENE_DESCRIPTION_MAX = 200

/** What was typed for a place and isn't saved yet. */
export interface SceneEditorDraft {
  name: string
  description: string
  updatedAt: number
}

type Owner = [userId?: string | null, maskCharacterId?: string | null, sceneId?: string | null]

const storage = new LocalStorageAdapter()

/** An emoji counts once. */
export function clipCodePoints(text: string | null | undefined, max: number): string {
  // Spreading splits by code point, where slicing the string itself could cut a surrogate pair in
  // half.
  return [...(text ?? '')].slice(0, max).join('')
}

/**
 * Missing or blank ids get fixed names: 'u', 'p' and null end in u:p:__new__, so a new place has
 * one draft per user and persona.
 */
export function sceneEditorDraftKey(...[userId, maskCharacterId, sceneId]: Owner): string {
  const names = [userId?.trim() || 'anon', maskCharacterId?.trim() || 'mask', sceneId?.trim() || '__new__']
  return `jianmian.scene_editor_draft.v1:${names.join(':')}`
}

export function readSceneEditorDraft(...owner: Owner): SceneEditorDraft | null {
  try {
    // A missing entry is parsed as 'null' and then fails the dictionary check, so it needs no
    // branch of its own.
    const draft: unknown = JSON.parse(storage.getItem(sceneEditorDraftKey(...owner)) ?? 'null')
    if (!isDictionary(draft)) return null
    const { name, description, updatedAt } = draft
    if (typeof name !== 'string' || typeof description !== 'string') return null
    return { name, description, updatedAt: typeof updatedAt === 'number' ? updatedAt : 0 }
  } catch {
    return null // none that can be read
  }
}

/** False when it couldn't be kept. Without a word in it there is no draft. */
export function saveSceneEditorDraft(owner: Owner, name: string, description: string): boolean {
  if (!name.trim() && !description.trim()) return clearSceneEditorDraft(...owner)
  try {
    const draft: SceneEditorDraft = { name, description, updatedAt: Date.now() }
    storage.setItem(sceneEditorDraftKey(...owner), JSON.stringify(draft))
    return true
  } catch {
    return false
  }
}

export function clearSceneEditorDraft(...owner: Owner): boolean {
  try {
    storage.removeItem(sceneEditorDraftKey(...owner))
    return true
  } catch {
    return false
  }
}
