import { mount } from '@vue/test-utils'
import { defineComponent, effectScope, h, reactive, type Component } from 'vue'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { provideRouteFrameKey } from '@/shell/navigation/route-frame-key'
import type { CreateFlowState } from '../../flow/create-flow-state'
import { createFlowSteps } from '../../flow/flow-steps'
import { createFlowValues } from '../../flow/flow-values'
import { createFlowViews } from '../../flow/flow-views'

/** A creation for a test, with its form there already. `given` replaces what would ask the server. */
export function testFlow(fields: EditorTemplateField[], profile = {}, given = {}): CreateFlowState {
  const values = createFlowValues()
  values.template.value = { key: 'test', fields }
  values.profile.value = profile
  return effectScope(true).run(() => {
    const views = createFlowViews(values)
    const steps = createFlowSteps(values, views)
    return reactive({ ...values, ...views, ...steps, loading: false, errorMsg: '', ...given })
  }) as unknown as CreateFlowState
}

/** Mounts something that belongs to a page. What it lays over the page is in the document's body. */
export function mountOnPage(component: Component, props: object) {
  const page = defineComponent({
    props: ['given'],
    setup(own: { given: object }) {
      provideRouteFrameKey('page')
      return () => h(component, own.given)
    },
  })
  return mount(page, {
    props: { given: props },
    attachTo: document.body,
    global: { stubs: { transition: true } },
  })
}
