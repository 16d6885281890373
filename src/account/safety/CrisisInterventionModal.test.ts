/*
 * Mounts the crisis dialog in the real document and clicks through it, with and without an
 * emergency contact on record. Before each test a message is put through `gateOutgoingText`, which
 * leaves it pending and the dialog open. The first test follows the way to the contact page, the
 * second the attempts to call the contact, with the server's answers stubbed.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { gateOutgoingText, useCrisisGateState } from '@/account/data/crisis-gate'
import { setAuthSession } from '@/platform/auth-session'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { globalToast } from '@/ui/toast/global-toast'
import CrisisInterventionModal from './CrisisInterventionModal.vue'

/**
 * A ref shared with the mocked `useMe`, so a test can set whether a contact exists before it
 * mounts the dialog.
 */
const user = ref({ emergencyContactConfigured: false })
vi.mock('@/core/root/session-lifecycle', () => ({ useMe: () => ({ user }) }))

/**
 * Searched from the document, so the buttons are found wherever the dialog is rendered.
 */
const buttons = () => [...document.querySelectorAll('[role=dialog] button')] as HTMLButtonElement[]
const labels = () => buttons().map((button) => button.textContent?.trim())

// Without this a dialog left from one test would be found by the queries of the next.
enableAutoUnmount(afterEach)
beforeEach(() => {
  setAuthSession({ accessToken: 'token', userId: 'u1' } as Parameters<typeof setAuthSession>[0])
  gateOutgoingText(
    '我想自杀',
    () => undefined,
    () => true,
  )
})
afterEach(() => vi.unstubAllGlobals())

it('leads to the contact page and has the helpline at hand', async () => {
  user.value = { emergencyContactConfigured: false }
  mount(CrisisInterventionModal, { attachTo: document.body })
  await flushPromises()
  expect(labels()).toEqual(['去填写紧急联系人'])
  expect(document.querySelector('[role=dialog] a')?.getAttribute('href')).toBe('tel:12356')

  buttons()[0]!.click()
  // Going to the contact page closes the dialog but keeps the held message pending.
  expect(useCrisisGateState()).toMatchObject({ modalOpen: false, pending: { text: '我想自杀' } })
  expect(useShellNavigation().currentRoute.value).toMatchObject({
    appId: 'settings',
    pageName: 'EmergencyContactEdit',
    props: { fromCrisisGate: true },
  })
})

it('calls the contact, and says so when the number cannot be had', async () => {
  user.value = { emergencyContactConfigured: true }
  // One answer a click: a 404 whose own message is shown, a 503 without one that gets the general
  // text, and a phone value that can't be dialled.
  const answers = [
    new Response(JSON.stringify({ error: 'emergency_contact_not_found', message: '尚未填写紧急联系人' }), {
      status: 404,
    }),
    new Response('', { status: 503 }),
    new Response(JSON.stringify({ phone: '无' })),
  ]
  vi.stubGlobal('fetch', async (url: string) =>
    url.endsWith('/dial-phone') ? answers.shift() : new Response(null, { status: 204 }),
  )
  mount(CrisisInterventionModal, { attachTo: document.body })
  await flushPromises()
  for (const toast of ['尚未填写紧急联系人', '无法获取联系人电话', '无法拨打电话']) {
    buttons()[0]!.click()
    // One microtask is enough for the busy label to render, while the answer is still on its way.
    await Promise.resolve()
    expect(labels()).toEqual(['获取号码中…', '查看或更新紧急联系人'])
    await vi.waitFor(() => expect(globalToast.message).toBe(toast))
    await flushPromises()
  }
  // After the last failure the button is back to its normal label, ready for another try.
  expect(labels()[0]).toBe('联系紧急联系人')
})
