import type { ExpressionNode, NodeTransform } from '@vue/compiler-core'
import { ElementTypes, NodeTypes, createSimpleExpression } from '@vue/compiler-core'

const HAN = /\p{Script=Han}/u
/** Written by hand in the expression. */
const CONVERTED = /\$text\(|displayText\(/
const SHOWN_ATTRIBUTES = new Set(['placeholder', 'title', 'alt', 'aria-label', 'label'])

type TemplateNode = Parameters<NodeTransform>[0]

/**
 * Sends every Chinese text written in a template through `$text`, also one inside an expression, so that it
 * follows the reader's script (Simplified or Traditional) without a call by hand.
 */
export const displayTextTransform: NodeTransform = (node) => {
  if (node.type === NodeTypes.ROOT) convertChildren(node.children as TemplateNode[])
}

function convertChildren(children: TemplateNode[]): void {
  children.forEach((child, index) => {
    if (child.type === NodeTypes.TEXT && HAN.test(child.content)) {
      children[index] = {
        type: NodeTypes.INTERPOLATION,
        content: createSimpleExpression(call(child.content), false, child.loc),
        loc: child.loc,
      }
    }
    if (child.type === NodeTypes.INTERPOLATION) child.content = converted(child.content)
    if (child.type !== NodeTypes.ELEMENT) return
    if (child.props.some((prop) => prop.type === NodeTypes.DIRECTIVE && prop.name === 'html')) {
      throw new SyntaxError(`v-html is not allowed: ${child.loc.source}`)
    }
    for (const prop of child.props) {
      // A component converts what it shows; it may need the text as it is for more than that.
      if (prop.type !== NodeTypes.DIRECTIVE || prop.name !== 'bind' || !prop.exp) continue
      if (child.tagType !== ElementTypes.ELEMENT || prop.arg?.type !== NodeTypes.SIMPLE_EXPRESSION) continue
      if (SHOWN_ATTRIBUTES.has(prop.arg.content)) prop.exp = converted(prop.exp)
    }
    child.props = child.props.map((prop) => {
      if (prop.type !== NodeTypes.ATTRIBUTE || !prop.value) return prop
      if (!SHOWN_ATTRIBUTES.has(prop.name) || !HAN.test(prop.value.content)) return prop
      return {
        type: NodeTypes.DIRECTIVE,
        name: 'bind',
        rawName: `:${prop.name}`,
        exp: createSimpleExpression(call(prop.value.content), false, prop.value.loc),
        arg: createSimpleExpression(prop.name, true, prop.nameLoc),
        modifiers: [],
        loc: prop.loc,
      }
    })
    convertChildren(child.children as TemplateNode[])
  })
}

function converted(expression: ExpressionNode): ExpressionNode {
  if (expression.type !== NodeTypes.SIMPLE_EXPRESSION) return expression
  const { content, loc } = expression
  return HAN.test(content) && !CONVERTED.test(content)
    ? createSimpleExpression(`$text(${content})`, false, loc)
    : expression
}

function call(text: string): string {
  return `$text(${JSON.stringify(text)})`
}
