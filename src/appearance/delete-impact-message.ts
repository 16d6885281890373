const MOST_NAMES = 5

/** Says who will look different once something is gone. */
export function deleteImpactMessage(
  question: string,
  fallback: string,
  affected: readonly { name: string }[],
): string {
  if (!affected.length) return question
  return [
    question,
    `将影响 ${affected.length} 个身份（删除后自动回落${fallback}）：`,
    ...affected.slice(0, MOST_NAMES).map(({ name }) => `- ${name}`),
    ...(affected.length > MOST_NAMES ? ['- ...'] : []),
  ].join('\n')
}
