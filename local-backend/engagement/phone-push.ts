import type { Backend } from '../context'

export interface PhonePush {
  notificationId: string
  title: string
  body: string
  sound?: string
}

type Receiver = (push: PhonePush) => void

const receivers = new WeakMap<Backend, Map<string, Receiver>>()

/** In place of the makers' push services: the simulated phone waits here for what is sent to its token. */
export function waitForPushes(backend: Backend, token: string, receive: Receiver): () => void {
  const phones = receivers.get(backend) ?? new Map<string, Receiver>()
  receivers.set(backend, phones)
  phones.set(token, receive)
  return () => {
    if (phones.get(token) === receive) phones.delete(token)
  }
}

export function sendToPhone(backend: Backend, token: string, push: PhonePush): void {
  receivers.get(backend)?.get(token)?.(push)
}
