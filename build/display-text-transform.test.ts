/*
 * Compiles a small template with the transform, runs the generated render function through the
 * server renderer and compares the HTML. The stubbed `$text` puts brackets around its argument, so
 * a text converted twice would show as [[发现]].
 */
import { compile } from '@vue/compiler-dom'
import { renderToString } from '@vue/server-renderer'
import * as Vue from 'vue'
import { expect, it } from 'vitest'
import { displayTextTransform } from './display-text-transform'

it('converts what is written in a template, also inside an expression, and each text once', async () => {
  const template = `<p placeholder="头发" :title="isOpen ? '关' : '开'" :lang="'中'">发现</p>
    <p>{{ isOpen ? '收起' : '更多' }}{{ $text('台湾') }}{{ name }}</p>`
  const { code } = compile(template, {
    prefixIdentifiers: true,
    nodeTransforms: [displayTextTransform],
  })
  const render = new Function('Vue', code)(Vue) as () => Vue.VNode
  const app = Vue.createSSRApp({ render, data: () => ({ isOpen: true, name: '她' }) })
  app.config.globalProperties.$text = ((text: string) =>
    `[${text}]`) as typeof app.config.globalProperties.$text
  const html = await renderToString(app)
  // `lang` is not an attribute that readers see, so its text stays bare, as does 她, which comes
  // from data.
  expect(html).toContain('<p placeholder="[头发]" title="[关]" lang="中">[发现]</p>')
  expect(html).toContain('<p>[收起][台湾]她</p>')
})
