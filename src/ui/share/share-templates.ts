/**
 * Turns the server's untyped template list into typed templates and picks from them. The constant
 * lists are the source of both the types and the runtime checks, so adding a value there extends
 * both. Parsing drops unusable entries, but keeps disabled ones, which only the lookup by scene
 * skips.
 */
const SCENES = ['voice_memo'] as const
const METHODS = [
  'save',
  'wechat_session',
  'wechat_timeline',
  'qq',
  'qzone',
  'xiaohongshu',
  'douyin',
  'weibo',
] as const
const OUTPUT_KINDS = ['image', 'video'] as const

export type ShareScene = (typeof SCENES)[number]
export type ShareMethod = (typeof METHODS)[number]

export const SHARE_METHOD_SAVE: ShareMethod = 'save'

/** How the phone composes one kind of shared file, and where it may go. */
export interface ShareTemplate {
  id: string
  key: string
  sceneKey: ShareScene
  outputKind: (typeof OUTPUT_KINDS)[number]
  methods: ShareMethod[]
  enabled: boolean
}

/** Reads the server's list. Entries that this client can't compose are left out. */
export function parseShareTemplates(answer: unknown): ShareTemplate[] {
  const { templates } = Object(answer) as { templates?: unknown }
  return Array.isArray(templates) ? templates.flatMap(readTemplate) : []
}

/**
 * Returns an empty array for a bad entry, which `flatMap` then removes without failing the rest of
 * the list.
 */
function readTemplate(entry: unknown): ShareTemplate[] {
  // `Object(null)` is an empty object, so a null entry fails the checks below instead of throwing.
  const raw = Object(entry) as Partial<Record<keyof ShareTemplate, unknown>>
  const sceneKey = SCENES.find((scene) => scene === raw.sceneKey)
  const outputKind = OUTPUT_KINDS.find((kind) => kind === raw.outputKind)
  if (!sceneKey || !outputKind || typeof raw.key !== 'string' || !raw.key) return []
  const listed: unknown[] = Array.isArray(raw.methods) ? raw.methods : []
  // Removes duplicates and unknown names but keeps the order: `['save', 'save', 'fax', 'qq']`
  // becomes `['save', 'qq']`.
  const methods = [...new Set(listed)].filter((method): method is ShareMethod =>
    METHODS.some((known) => known === method),
  )
  return [
    { id: String(raw.id ?? ''), key: raw.key, sceneKey, outputKind, methods, enabled: raw.enabled === true },
  ]
}

export function findShareTemplateForScene(
  templates: readonly ShareTemplate[],
  scene: string,
): ShareTemplate | null {
  // The first enabled match wins, so the server's order decides between several.
  return templates.find(({ sceneKey, enabled }) => enabled && sceneKey === scene) ?? null
}

export function shareTemplateSupportsMethod({ methods }: ShareTemplate, method: string): boolean {
  return methods.some((each) => each === method)
}
