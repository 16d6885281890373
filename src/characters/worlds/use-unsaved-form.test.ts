/*
 * Checks that an unsaved form survives being opened anew and that going back after consent
 * discards the draft. Navigation is mocked, while drafts go through the real module, which links
 * one opened form to the next.
 */
import { effectScope, nextTick, reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { useUnsavedForm } from './use-unsaved-form'

/**
 * Hoisted because vitest moves the mock factories above the imports, where an ordinary constant
 * would not exist yet.
 */
const navigation = vi.hoisted(() => ({ goBack: vi.fn(), back: (): boolean => false }))
vi.mock('@/shell/navigation/use-shell-navigation', () => ({
  useShellNavigation: () => ({
    goBack: navigation.goBack,
    registerBackInterceptor: (_key: string, back: () => boolean) => {
      navigation.back = back
      return () => undefined
    },
  }),
}))
vi.mock('@/shell/navigation/use-is-top-page', () => ({ useIsTopPage: () => ({ value: true }) }))
vi.mock('@/shell/navigation/route-frame-key', () => ({ useRouteFrameKey: () => 'page' }))

test('what is written is there again after a reload, until the user gives it up', async () => {
  const stored = { title: '雨城', text: '' }
  const mayLeave = vi.fn(async () => true)
  const openForm = () => {
    const form = reactive({ title: '', text: '' })
    effectScope()
      .run(() => useUnsavedForm('world', form, stored, mayLeave))!
      .restore()
    return form
  }
  const form = openForm()
  expect([form.title, navigation.back()]).toEqual(['雨城', false])
  form.text = '没有人打伞'
  // The watcher that saves the draft runs in Vue's next flush, not at the assignment.
  await nextTick()
  expect(openForm()).toEqual({ title: '雨城', text: '没有人打伞' })

  // This is the second form's interceptor, since each opening overwrites the last one.
  expect(navigation.back()).toBe(true)
  await vi.waitFor(() => expect(navigation.goBack).toHaveBeenCalledOnce())
  expect(openForm()).toEqual(stored)
})
