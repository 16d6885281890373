/*
 * Sends a letter's changes to the server as signals and lets the local state follow the answer.
 * Each action goes through submit, which names the signal after the app, waits for the ack and
 * runs the action's own follow-up only when the ack is ok and the identity is still the one that
 * asked. Some follow-ups mark everything stale, others patch the single letter in the shared
 * entities. Running narrations are the only state kept here, and reset forgets them.
 */
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { SignalAck } from '@/core/gateway/signal-types'
import type { LetterContext } from './letter-context'
import type { LetterBox, LetterSendInput } from './letter-records'

export const LETTERS_APP_ID = 'corvaneletter'

interface Reactions {
  invalidate(): void
  refreshLetter(id: string, force: boolean): Promise<void>
  refreshCounts(): Promise<void>
}

/** Every change of a letter. What follows happens only when the server agreed and nobody else acts by now. */
export function createLetterSignals(
  signal: Pick<SignalSubmitter, 'submit'>,
  { entities, scope }: LetterContext,
  { invalidate, refreshLetter, refreshCounts }: Reactions,
) {
  const narrations = new Map<string, Promise<SignalAck>>()

  // The promise settles after the follow-up, so a caller who awaits the ack also finds its effect
  // in the state. A follow-up that rejects makes the whole call reject, even though the server
  // agreed.
  async function submit(
    kind: string,
    payload: object,
    follow: (ack: SignalAck, isCurrent: () => boolean) => void | Promise<void>,
    clientEventId?: string,
  ): Promise<SignalAck> {
    // Marked before the wait; a mark taken after it would count an answer for the former identity
    // as current.
    const isCurrent = scope.mark()
    const ack = await signal.submit(LETTERS_APP_ID, `${LETTERS_APP_ID}.${kind}`, payload, clientEventId)
    if (ack.ok && isCurrent()) await follow(ack, isCurrent)
    return ack
  }

  const send = (input: LetterSendInput, clientEventId: string): Promise<SignalAck> =>
    submit('send', sendPayload(input), invalidate, clientEventId)

  const retryReply = (letterPublicId: string): Promise<SignalAck> =>
    submit('retry_reply', { letterPublicId }, invalidate)

  function open(letterPublicId: string, mailboxTab?: LetterBox): Promise<SignalAck> {
    entities.claim(letterPublicId)
    return submit('open', { letterPublicId, ...(mailboxTab && { mailboxTab }) }, async (_ack, isCurrent) => {
      // Forced, because a fetch that began before the opening may still bring the closed letter.
      await refreshLetter(letterPublicId, true)
      // Checked again after the second wait. The counts aren't awaited, so the ack doesn't wait
      // for them.
      if (isCurrent()) void refreshCounts()
    })
  }

  function collect(letterPublicId: string): Promise<SignalAck> {
    entities.claim(letterPublicId)
    return submit('collect', { letterPublicId }, ({ collected }) => {
      // False is an answer too and gets patched; only an ack without a boolean leaves the letter
      // alone.
      if (typeof collected === 'boolean') entities.patch(letterPublicId, { collected })
    })
  }

  function translate(letterPublicId: string): Promise<SignalAck> {
    entities.claim(letterPublicId)
    return submit('translate', { letterPublicId }, ({ letterTranslation: translatedBody }) => {
      if (translatedBody !== undefined) entities.patch(letterPublicId, { translatedBody, canTranslate: true })
    })
  }

  function narrate(letterPublicId: string): Promise<SignalAck> {
    // A second call for the same letter joins the running request instead of sending another
    // signal.
    const running = narrations.get(letterPublicId)
    if (running) return running
    const request = submit('narrate', { letterPublicId }, ({ narrationUrl }) => {
      if (narrationUrl) entities.patch(letterPublicId, { narrationUrl })
    }).finally(() => {
      // After a reset a newer request may stand under this id, and the older one must not remove
      // it.
      if (narrations.get(letterPublicId) === request) narrations.delete(letterPublicId)
    })
    narrations.set(letterPublicId, request)
    return request
  }

  return { reset: () => narrations.clear(), actions: { send, retryReply, open, collect, translate, narrate } }
}

/** Only what was given; an empty signature and an age are given too. */
function sendPayload(input: LetterSendInput): object {
  const { photo } = input
  const always = ['peerCharacterId', 'typeKey', 'tierKey', 'envelopeKey', 'paperKey', 'paperBody'] as const
  const whenSet = [
    'appearanceRevisions',
    'textColor',
    'fontKey',
    'deliverAt',
    'ageSide',
    'inReplyToLetterPublicId',
  ] as const
  const whenThere = ['signature', 'targetAge'] as const
  // With textColor '' and signature '' only the signature goes out: the first list tests the
  // value, the second whether the key exists. A targetAge of 0 passes for the same reason.
  const names = [
    ...always,
    ...whenSet.filter((name) => input[name]),
    ...whenThere.filter((name) => name in input),
  ]
  return {
    ...Object.fromEntries(names.map((name) => [name, input[name]])),
    ...(photo && { photo: { objectKey: photo.objectKey, width: photo.width, height: photo.height } }),
  }
}
