import type { Declaration, Plugin as StylePlugin, Rule } from 'postcss'
import type { Plugin } from 'vite'

const FILE = 'legacy-android.css'
const NEW_UNIT = /(?<=\d)[dsl]v(?=[hw]\b)/g

/**
 * Web views of old Android phones lack gaps in flex boxes, the newer viewport units and some more. This reads
 * every stylesheet on its way into the build and writes what they need instead into a file that only they load.
 */
export function legacyStyles(): Plugin {
  const sheets = new Map<string, string>()
  const whole = () => [...sheets.values()].filter(Boolean).join('\n')
  return {
    name: 'legacy-styles',
    config: () => ({
      css: { postcss: { plugins: [collectLegacyRules((file, css) => sheets.set(file, css))] } },
    }),
    configureServer({ middlewares }) {
      middlewares.use(`/app/${FILE}`, (_request, response) => {
        response.writeHead(200, { 'Content-Type': 'text/css' }).end(whole())
      })
    },
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: FILE, source: whole() })
    },
  }
}

export function collectLegacyRules(keep: (file: string, css: string) => void): StylePlugin {
  return {
    postcssPlugin: 'collect-legacy-rules',
    OnceExit(root) {
      const rules: string[] = []
      root.walkRules((rule) => {
        if (!isStep(rule))
          rules.push(...gapRules(rule), ...heightRules(rule), ...ratioRules(rule), ...moveRules(rule))
      })
      keep(root.source?.input.file ?? '', rules.join('\n'))
    },
  }
}

/** Steps of an animation are rules as well, and name no element. */
const isStep = ({ parent }: Rule) =>
  parent?.type === 'atrule' && 'name' in parent && String(parent.name).endsWith('keyframes')

/** A gap becomes a margin between neighbours; in a box that wraps, one after each. */
function gapRules(rule: Rule): string[] {
  const style = declarations(rule)
  const gap = style.get('gap')
  if (!gap || !style.get('display')?.includes('flex')) return []
  const [row = gap, column = row] = gap.match(/(?:[^\s(]|\([^)]*\))+/g) ?? []
  const stacked = style.get('flex-direction')?.startsWith('column')
  if (style.get('flex-wrap') === 'wrap') {
    return [legacyRule('no-flex-gap', rule, ' > *', `margin-right: ${column}; margin-bottom: ${row}`)]
  }
  const margin = stacked ? `margin-top: ${row}` : `margin-left: ${column}`
  return [legacyRule('no-flex-gap', rule, ' > * + *', margin)]
}

function heightRules(rule: Rule): string[] {
  const known = [...declarations(rule)]
    .filter(([, value]) => value.search(NEW_UNIT) >= 0)
    .map(([property, value]) => `${property}: ${value.replace(NEW_UNIT, 'v')}`)
  return known.length ? [legacyRule('no-dvh', rule, '', known.join('; '))] : []
}

/** A box as high as its width says: padding is measured by the width. */
function ratioRules(rule: Rule): string[] {
  const style = declarations(rule)
  const [, width, height = 1] = /^([\d.]+)(?:\s*\/\s*([\d.]+))?$/.exec(style.get('aspect-ratio') ?? '') ?? []
  if (!width || style.has('height')) return []
  const body = `content: ''; padding-top: ${+((100 * Number(height)) / Number(width)).toFixed(3)}%`
  if (!style.get('display')?.includes('grid')) {
    return [legacyRule('no-ratio', rule, '::before', `${body}; float: left`)]
  }
  // In a grid what is shown lies over it, in the same cell.
  return [
    legacyRule('no-ratio', rule, '::before', `${body}; grid-area: 1 / 1`),
    legacyRule('no-ratio', rule, ' > :only-child', 'grid-area: 1 / 1'),
  ]
}

/** Moving, turning and sizing a box by properties of their own came later than by one for all. */
function moveRules(rule: Rule): string[] {
  const style = declarations(rule)
  if (style.has('transform')) return []
  const moves = ['translate', 'rotate', 'scale'].flatMap((name) => {
    const value = style.get(name)
    return value && value !== 'none' ? `${name}(${value.split(/\s+(?![^(]*\))/).join(', ')})` : []
  })
  return moves.length ? [legacyRule('no-translate', rule, '', `transform: ${moves.join(' ')}`)] : []
}

function declarations(rule: Rule): Map<string, string> {
  const own = rule.nodes.filter((node): node is Declaration => node.type === 'decl')
  return new Map(own.map(({ prop, value }) => [prop, value]))
}

function legacyRule(lack: string, rule: Rule, children: string, body: string): string {
  const phone = `:root[data-cw-platform='android'][data-cw-${lack}='true']`
  const selector = rule.selectors
    .map((one) => (one.startsWith(':root') ? phone + one.slice(5) : `${phone} ${one}`) + children)
    .join(', ')
  const css = `${selector} { ${body} }`
  const around = rule.parent?.type === 'atrule' ? rule.parent : null
  return around && 'params' in around ? `@${around.name} ${around.params} { ${css} }` : css
}
