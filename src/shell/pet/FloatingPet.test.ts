/*
 * Checks that a raised recovery revision makes an enabled pet refresh silently, once, and leaves a
 * pet that is not enabled alone.
 */
import { flushPromises, shallowMount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { raiseRecoveryRevision } from '@/core/root/connection'
import FloatingPet from './FloatingPet.vue'

const pet = vi.hoisted(() => ({ refreshSilently: vi.fn(async () => undefined), uiPrefs: {} }))
vi.mock('@/core/root/companions', () => ({ askPet: (ask: (actions: typeof pet) => unknown) => ask(pet) }))
vi.mock('@/platform/me-record', async () => ({ meUser: (await import('vue')).ref(pet) }))

test('a pet that is on is fetched again with the connection, also while none is seen', async () => {
  const off = shallowMount(FloatingPet)
  raiseRecoveryRevision()
  await flushPromises()
  expect(pet.refreshSilently).not.toHaveBeenCalled()
  // A pet left mounted would hear the second raise too and could add a call of its own.
  off.unmount()

  pet.uiPrefs = { pet: { enabled: true } }
  shallowMount(FloatingPet)
  raiseRecoveryRevision()
  await flushPromises()
  expect(pet.refreshSilently).toHaveBeenCalledOnce()
})
