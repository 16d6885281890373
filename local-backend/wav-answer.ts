/** A sound that can be played from any place on: browsers ask for that place as a range. */
export function wavAnswer(wav: Uint8Array<ArrayBuffer>, range: string | undefined): Response {
  const headers = {
    'content-type': 'audio/wav',
    'cache-control': 'public, max-age=86400',
    'accept-ranges': 'bytes',
  }
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range ?? '') ?? []
  const start = Number(from)
  const end = Math.min(to ? Number(to) : Infinity, wav.length - 1)
  if (from === undefined || start > end) return new Response(wav, { headers })
  return new Response(wav.slice(start, end + 1), {
    status: 206,
    headers: { ...headers, 'content-range': `bytes ${start}-${end}/${wav.length}` },
  })
}
