/** A drawing as an answer: it can run nothing, wherever it is opened. */
export function svgAnswer(svg: string): Response {
  return new Response(svg, {
    headers: {
      'content-type': 'image/svg+xml',
      'x-content-type-options': 'nosniff',
      'content-security-policy': "default-src 'none'",
      'cache-control': 'public, max-age=86400',
    },
  })
}
