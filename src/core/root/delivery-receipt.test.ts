/*
 * Checks that a receipt is posted only when the action id is a positive whole number without
 * leading zeros and the command id repeats it.
 */
import { expect, test, vi } from 'vitest'
import type { FrontendCommand } from '@/core/gateway/command-router'
import { createDeliveryReceipt } from './delivery-receipt'

test.each([
  ['42', 'persona-action:42', true],
  ['042', 'persona-action:042', false],
  ['0', 'persona-action:0', false],
  ['4a', 'persona-action:4a', false],
  ['42', 'persona-action:43', false],
])('action %s with command %s sends a receipt: %s', async (actionId, commandId, sends) => {
  const post = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('{}'))
  const receipt = createDeliveryReceipt('https://api.test', () => 'token')
  // Type, app and metadata flags all qualify here, so the ids alone decide the outcome.
  await receipt({
    type: 'cmd.frontend',
    appId: 'rerazozivuriv',
    commandType: 'rerazozivuriv.append_bubble',
    commandId,
    payload: { metadata: { memory2: true, deliveryAckRequired: true, actionId } },
  } as FrontendCommand)
  expect(post).toHaveBeenCalledTimes(sends ? 1 : 0)
})
