/*
 * Gets friend requests ready for display: a label for the status, and a list cut down to the ones
 * worth showing.
 */
import type { FriendRequest, Friendship } from '@/apps/chat/data/rules/friend-records'

const STATUS_LABELS: Record<string, string> = {
  pending: '待处理',
  accepted: '已同意',
  rejected: '已拒绝',
  superseded: '已失效',
}

export function requestStatusLabel(status: string): string {
  return STATUS_LABELS[status] ?? status
}

/** Who asked, without those with whom it led to a friendship. */
export function listedRequests(
  requests: readonly FriendRequest[],
  friendships: readonly Friendship[],
): FriendRequest[] {
  const friends = new Set(friendships.map(({ peerVirtualAccountId }) => peerVirtualAccountId))
  // A pending request stays even if its sender is already a friend; an answered one goes once the
  // friendship exists.
  return requests.filter(
    ({ direction, status, peerVirtualAccountId }) =>
      direction === 'incoming' && (status === 'pending' || !friends.has(peerVirtualAccountId)),
  )
}
