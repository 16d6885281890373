/*
 * Imitates a store purchase and its redemption within one backend. signPurchase issues a
 * transaction as three base64url parts joined by dots, and creditPurchase checks the signature,
 * finds the order by the token inside and delivers it. Both derive the signature from a secret in
 * the backend's state, so a purchase can be credited only where that same secret is held.
 */
import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'
import type { Backend } from '../context'
import { ApiFailure, isRecord } from '../http'
import { deliverOrder, orderByReference, type StoredOrder } from './orders'

interface Transaction {
  transactionId: string
  productId: string
  appAccountToken: string
  purchaseDate: string
}

const base64 = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url')

/** Which order each purchase has paid for. */
const creditsIn = (backend: Backend) =>
  backend.state.slice<Record<string, string>>('appleTransactions', () => ({}))

function signatureOf(backend: Backend, signed: string): Buffer {
  const { secret } = backend.state.slice('appleShop', () => ({ secret: randomBytes(32).toString('base64') }))
  return createHmac('sha256', secret).update(signed).digest()
}

/** Plays the App Store: takes the money and signs for it. */
export function signPurchase(backend: Backend, productId: string, appAccountToken: string) {
  const purchaseDate = new Date().toISOString()
  const transaction = { transactionId: randomUUID(), productId, appAccountToken, purchaseDate }
  const signed = `${base64({ alg: 'HS256' })}.${base64(transaction)}`
  backend.state.changed()
  const { transactionId } = transaction
  const signedTransactionInfo = `${signed}.${signatureOf(backend, signed).toString('base64url')}`
  return { transactionId, productId, purchaseDate, signedTransactionInfo }
}

function readTransaction(backend: Backend, jws: string): Transaction {
  // Missing parts become empty strings, so a malformed text fails at the signature check below.
  const [head = '', body = '', signature = ''] = jws.split('.')
  const given = Buffer.from(signature, 'base64url')
  // Computed over the text as received, since encoding the JSON again could give other bytes.
  const own = signatureOf(backend, `${head}.${body}`)
  // Lengths are compared first because timingSafeEqual throws when they differ.
  if (given.length !== own.length || !timingSafeEqual(given, own)) {
    throw new ApiFailure(400, 'apple_transaction_invalid')
  }
  const transaction: unknown = JSON.parse(Buffer.from(body, 'base64url').toString())
  if (!isRecord(transaction)) throw new ApiFailure(400, 'apple_transaction_invalid')
  return transaction as unknown as Transaction
}

/** Credits the order that the purchase was made for, which may be an earlier one of the same user. */
export function creditPurchase(backend: Backend, userId: string, jws: string) {
  const { transactionId, productId, appAccountToken } = readTransaction(backend, jws)
  const order: StoredOrder | undefined = orderByReference(backend, appAccountToken)
  // An unknown token gives no order, and the optional access lets that case fail here too.
  if (order?.userId !== userId || order.productId !== productId) {
    throw new ApiFailure(409, 'apple_transaction_mismatch')
  }
  const credits = creditsIn(backend)
  // A transaction already recorded isn't delivered again but gets the same answer, so a repeated
  // call succeeds.
  if (!credits[transactionId]) {
    credits[transactionId] = order.orderNo
    deliverOrder(backend, order)
  }
  return { ok: true, orderNo: order.orderNo, transactionId, finishAllowed: true }
}
