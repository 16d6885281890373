import type { ChatContext } from './context'

/** The account that owns the conversations in the store; fails without one. */
export function requireConversationOwnerVirtualAccountId({ store }: ChatContext): string {
  const owner = store.getState().conversationsVirtualAccountId?.trim()
  if (!owner) throw new Error('wechat_owner_virtual_account_required')
  return owner
}
