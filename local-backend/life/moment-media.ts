/*
 * Looks for a moment among the user's characters and gives the stored object behind its photo or
 * spoken inner voice. The keys come from `momentToWire`, which sets them just for a completed
 * part, so a part that is unfinished or failed ends in the same 404 as an unknown moment.
 */
import type { Backend } from '../context'
import { charactersOf } from '../domains/characters'
import { ApiFailure } from '../http'
import { momentToWire, recordsOf } from './moment-records'

/** What a notebook keeps of a moment: the photo, or the inner voice as it was spoken. */
export function momentMedia(backend: Backend, userId: string, sourceKind: string, recordId: string) {
  for (const character of charactersOf(backend, userId)) {
    const record = recordsOf(backend, character.id).find((each) => each.recordId === recordId)
    if (!record) continue
    const { momentPhoto, innerVoiceAudio } = momentToWire(backend, character, record)
    const { objectKey: photo } = momentPhoto
    const { objectKey: speech, durationMs } = innerVoiceAudio
    if (sourceKind === 'photo' && photo) return [{ kind: 'image', objectKey: photo }]
    if (sourceKind === 'inner_voice' && speech) return [{ kind: 'audio', objectKey: speech, durationMs }]
  }
  throw new ApiFailure(404, 'character_moment_record_not_found', '这一刻已经更新')
}
