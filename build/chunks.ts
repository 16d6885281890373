import type { Rolldown } from 'vite'

type Group = Rolldown.CodeSplittingGroup
type Graph = { getModuleInfo: (id: string) => Rolldown.ModuleInfo | null }

/** Only one of these two start-ups runs, so the entry loads it by itself. */
export const PHONE = '/src/shell/startup/full-startup.ts'
const RECOVERY = '/src/shell/startup/lite-startup.ts'
const ENTRY = '/src/main.ts'
export const FIRST_PAGE = '/src/apps/chat/pages/WeChatLayout.vue'

/** What several pages share is called after all of them, and each page lists the files that it needs. */
const fileName = (name = '', type = '[extname]') =>
  name.startsWith('shared~') ? `assets/[hash]${type}` : `assets/[name]-[hash]${type}`

export function builtFiles(root: string): Rolldown.OutputOptions {
  return {
    chunkFileNames: ({ name }) => fileName(name, '.js'),
    assetFileNames: ({ names }) => fileName(names[0]),
    codeSplitting: { groups: chunkGroups(root) },
  }
}

function chunkGroups(root: string): Group[] {
  let start: Map<string, string> | undefined
  return [
    {
      name: (id, graph) => (start ??= startFiles(root, graph)).get(id) ?? null,
      debugName: 'start',
      priority: 3,
    },
    { name: 'markdown', test: /node_modules\/marked\//, priority: 1 },
    // What the couple's page needs before its stage, which needs it too.
    {
      name: 'pose-basis',
      test: /\/src\/pose\/(composer\/quality|engine\/figures\/(person|proportions)\.)/,
      priority: 2,
    },
    {
      name: 'pose-stage',
      test: /node_modules\/three\/|\/src\/pose\/(engine\/(?!history)|stage)/,
      priority: 1,
    },
    // What pages are made of.
    { name: 'parts', test: /\/src\/ui\/(components|icons|input|loading)\//, minShareCount: 6 },
  ]
}

/**
 * What nearly every start needs comes in three files, since each one costs a way to the server: `base`, which the
 * recovery surface shares with the phone, the `phone` up to its home screen, and the `first-page` of who is signed in.
 */
function startFiles(root: string, graph: Graph): Map<string, string> {
  const neededBy = (module: string): Set<string> => {
    const found = new Set([root + module])
    for (const id of found) graph.getModuleInfo(id)?.importedIds.forEach((imported) => found.add(imported))
    return found
  }
  const recovery = neededBy(RECOVERY)
  const entry = neededBy(ENTRY)
  entry.delete(root + ENTRY)
  const files = new Map<string, string>()
  for (const id of neededBy(FIRST_PAGE)) files.set(id, 'first-page')
  for (const id of neededBy(PHONE)) files.set(id, recovery.has(id) ? 'base' : 'phone')
  for (const id of entry) files.set(id, 'base')
  return files
}
