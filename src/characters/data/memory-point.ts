import { listOf } from '@/platform/read-values'
import { successBody, type JsonAnswer } from './characters-http'

/** One thing that a character remembers, as the server sends it. */
export interface MemoryPoint {
  id: string
  contentZh: string
  /** From 0 to 1. */
  importance: number
  tag?: string
  createdAt?: string
  updatedAt?: string
}

export type MemorySort = 'created' | 'updated' | 'importance'

export interface MemoryPointBody {
  contentZh: string
  importance: number
  /** Saves it although something similar is remembered already. */
  force: boolean
  tag?: string
}

export class SimilarMemoryFoundError extends Error {
  readonly code = 'similar_memory_found'

  constructor(readonly similarItems: MemoryPoint[]) {
    super('similar_memory_found')
    this.name = 'SimilarMemoryFoundError'
  }
}

export function readMemoryPoint(answer: JsonAnswer): MemoryPoint {
  if (answer.status === 409 && answer.body.error === 'similar_memory_found') {
    throw new SimilarMemoryFoundError(listOf(answer.body.similarItems) as MemoryPoint[])
  }
  return successBody(answer) as unknown as MemoryPoint
}
