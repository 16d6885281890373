/*
 * Tells from a list of block records which of two accounts has blocked the other. A block has a
 * direction, so the check for the peer is the same search with the accounts swapped.
 */
import type { ChatBlock } from '../data/rules/friend-records'

type Blocks = readonly ChatBlock[]

export function hasBlockedPeer(blocks: Blocks, selfAccount: string, peerAccount: string): boolean {
  return blocks.some(
    ({ blockerVirtualAccountId, blockedVirtualAccountId }) =>
      blockerVirtualAccountId === selfAccount && blockedVirtualAccountId === peerAccount,
  )
}

export function isBlockedByPeer(blocks: Blocks, selfAccount: string, peerAccount: string): boolean {
  return hasBlockedPeer(blocks, peerAccount, selfAccount)
}

/** Why a direct message was refused: the user can lift the own block, and only that. */
export function dmBlockFailureKindOf(
  blocks: Blocks,
  selfAccount: string,
  peerAccount: string,
): 'unblock' | 'rejected' | null {
  // The order matters: when both have blocked each other, the answer is 'unblock'.
  if (hasBlockedPeer(blocks, selfAccount, peerAccount)) return 'unblock'
  return isBlockedByPeer(blocks, selfAccount, peerAccount) ? 'rejected' : null
}
