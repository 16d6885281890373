/*
 * Reads a server's answer about reference photos into typed values; a malformed entry is left out
 * without failing the rest.
 */
import { isDictionary, listOf, textOf } from '@/platform/read-values'

export interface ReferencePhoto {
  objectKey: string
  url: string
  sortOrder: number
}

/** What a character looks like, in the order in which the server sends it. */
export interface ReferencePhotoList {
  /**
   * 0 when the answer has no whole number here.
   */
  photoMax: number
  photos: ReferencePhoto[]
}

export function readReferencePhotoList(answer: Record<string, unknown>): ReferencePhotoList {
  return {
    photoMax: Number.isInteger(answer.photoMax) ? Number(answer.photoMax) : 0,
    photos: listOf(answer.photos).flatMap(readPhoto),
  }
}

function readPhoto(raw: unknown): ReferencePhoto[] {
  // The key must have text, while the address only has to be a string. The empty list makes
  // `flatMap` drop the entry.
  if (!isDictionary(raw) || !textOf(raw.objectKey) || typeof raw.url !== 'string') return []
  const sortOrder = typeof raw.sortOrder === 'number' ? raw.sortOrder : 0
  return [{ objectKey: textOf(raw.objectKey), url: raw.url, sortOrder }]
}
