/*
 * Drives the typography composable inside a bare component, with a preference service whose saves
 * stay open until the test answers them. That shows whether a restore waits for the save before
 * it, and whether a step is still sent for the identity it was chosen for after a switch. The
 * stages build on one another.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { useTypography } from './use-typography'

const service = { getAppearancePreference: vi.fn(), setAppearancePreference: vi.fn() }
const characterId = ref('a')
vi.mock('@/core/root/use-theme-library', () => ({ useThemeLibrary: () => service }))
vi.mock('@/core/root/shell-profile', () => ({ useTheme: () => ({ getSlot: () => null }) }))
vi.mock('@/core/session/acting-identity', () => ({ useEffectiveMask: () => ({ characterId }) }))

test('sizes are saved one after another, the theme’s own last, and each for whom it was chosen', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')))
  service.getAppearancePreference.mockResolvedValue({ values: {} })
  const answers: (() => void)[] = []
  service.setAppearancePreference.mockImplementation(() => new Promise<void>((done) => answers.push(done)))
  // The size is undefined when the values sent are empty, as a restore sends them.
  const sent = () =>
    service.setAppearancePreference.mock.calls.map(([, { characterId, values }]) => [
      characterId,
      values['system.font.size.body'],
    ])
  let type!: ReturnType<typeof useTypography>
  const page = mount({ setup: () => void (type = useTypography()), template: '<i />' })
  await flushPromises()

  type.chooseStep('large')
  type.chooseStep('xlarge')
  // Both choices fall within the 280 ms delay, so one save with 'xlarge' goes out.
  await vi.advanceTimersByTimeAsync(280)
  void type.restore()
  expect(sent()).toEqual([['a', 'xlarge']])
  answers.shift()!()
  await flushPromises()
  expect(sent()).toEqual([
    ['a', 'xlarge'],
    ['a', undefined],
  ])
  answers.shift()!()
  await flushPromises()
  expect(type.form.step).toBe('standard')

  type.chooseStep('small')
  // The switch sends 'small' without waiting for the delay; the unmount adds no second save.
  characterId.value = 'b'
  await flushPromises()
  page.unmount()
  expect(sent().slice(2)).toEqual([['a', 'small']])
  vi.useRealTimers()
})
