/*
 * Reads the price of a detail completion and the state of a single one, both through a signed-in
 * request. Answers are taken as unknown and rebuilt field by field. One without its essential
 * values ends in an error with a fixed code, so callers get a complete object or an exception.
 */
import { signedInRequest } from '@/characters/data/signed-in-request'
import { isDictionary, isWholeNumber, listOf, textOf } from '@/platform/read-values'

/** What the server writes into a character's long description. */
export interface WriterDetailCompletion {
  publicId: string
  /** `generated` and `failed` are final. */
  status: string
  blocks: { key: string; title: string; content: string }[]
}

export async function fetchWriterDetailQuote(): Promise<{ amount: number; free: boolean }> {
  const answer = await signedInRequest('/v1/tuijian/writer-detail-completion/quote')
  // An answer of another shape becomes an empty object, so the check below is the one place that
  // refuses it.
  const { amount, free } = isDictionary(answer) ? answer : {}
  if (!isWholeNumber(amount)) throw new Error('writer_detail_quote_invalid')
  // Free only for a literal true; a missing or odd value means that the amount applies.
  return { amount, free: free === true }
}

export async function fetchWriterDetailCompletion(completionId: string): Promise<WriterDetailCompletion> {
  const path = `/v1/tuijian/writer-detail-completions/${encodeURIComponent(completionId)}`
  const answer = await signedInRequest(path)
  // Both levels are checked, as the completion sits inside the answer.
  const completion = isDictionary(answer) && isDictionary(answer.completion) ? answer.completion : {}
  const [publicId, status] = [textOf(completion.publicId), textOf(completion.status)]
  // Without an id or a status there is nothing to follow, so this is an error and not an empty
  // completion.
  if (!publicId || !status) throw new Error('writer_detail_completion_invalid')
  // Entries that aren't objects are dropped, while the rest of the blocks stay usable.
  const blocks = listOf(completion.blocks)
    .filter(isDictionary)
    .map(({ key, title, content }) => ({ key: textOf(key), title: textOf(title), content: textOf(content) }))
  return { publicId, status, blocks }
}
