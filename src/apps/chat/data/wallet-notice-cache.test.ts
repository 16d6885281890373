/*
 * Checks that caching a notice again renews its place, so that m1 and not m0 is dropped when the
 * twenty-first arrives.
 */
import { expect, test } from 'vitest'
import { cacheWalletNotice, getCachedWalletNotice, type WalletMessageSnapshot } from './wallet-notice-cache'

test('the last twenty notices are kept, by when they were last seen', () => {
  const see = (n: number) => cacheWalletNotice({ messageId: `m${n}` } as WalletMessageSnapshot)
  for (let n = 0; n < 20; n += 1) see(n)
  see(0)
  see(20)
  expect(getCachedWalletNotice('m1')).toBeNull()
  expect(getCachedWalletNotice(' m0 ')).not.toBeNull()
})
