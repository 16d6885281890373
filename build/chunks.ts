import type { Rolldown } from 'vite'

type Group = Rolldown.CodeSplittingGroup
type Graph = { getModuleInfo: (id: string) => Rolldown.ModuleInfo | null }

/**
 * What every start needs comes in few files, since each one costs a way to the server: first what asks which
 * start-up to run, then what the recovery surface shares with the phone, the phone, and its first page. Each
 * holds what its module imports, not the module itself: loading one of these runs it.
 */
const STEPS = [
  { name: 'entry', importedBy: '/src/main.ts' },
  { name: 'base', importedBy: '/src/shell/startup/lite-startup.ts' },
  { name: 'phone', importedBy: '/src/shell/startup/full-startup.ts' },
  { name: 'first-page', importedBy: '/src/apps/chat/pages/WeChatLayout.vue' },
]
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
  let steps: Map<string, string> | undefined
  const stepOf = (id: string, graph: Graph) => (steps ??= findSteps(root, graph)).get(id)
  return [
    // A group takes along what its modules import, so an earlier step comes before a later one.
    ...STEPS.map(({ name }, at) => ({
      name: (id: string, graph: Graph) => (stepOf(id, graph) === name ? name : null),
      debugName: name,
      priority: STEPS.length + 1 - at,
    })),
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

/** The step in which each module is first needed. */
function findSteps(root: string, graph: Graph): Map<string, string> {
  const steps = new Map<string, string>()
  const addImports = (id: string, step: string): void => {
    for (const imported of graph.getModuleInfo(id)?.importedIds ?? []) {
      if (steps.has(imported)) continue
      steps.set(imported, step)
      addImports(imported, step)
    }
  }
  for (const { name, importedBy } of STEPS) addImports(root + importedBy, name)
  return steps
}
