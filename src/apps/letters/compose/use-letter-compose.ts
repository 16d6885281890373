/*
 * Keeps the letter being written, moves it through its steps and stores it as a draft under a key
 * made from identity, recipient, reply, type and capsule mode. The path leads from the recipient,
 * for capsules through time and age, to the editor, and the draft is loaded before the editor
 * opens. From then on a watcher saves changes; in the choosing steps only forced saves are
 * written. A pending sending locks mode, time and age. Work that waits for the catalogue checks
 * afterwards whether it is still wanted, and a change of scope ends the letter by setting
 * isSwitched.
 */
import { computed, reactive, ref, watch } from 'vue'
import { useLetter } from '@/core/root/use-letter'
import { getSessionUserId } from '@/core/session/access'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { textOf } from '@/platform/read-values'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useToast } from '@/ui/input/use-toast'
import type { AgeSide, LetterPhotoRef } from '../data/letter-records'
import {
  capsuleAgeRange,
  defaultOpeningTime,
  isOpeningTimeValid,
  isTargetAgeInRange,
  openingTimeProblem,
  toLocalDateTimeText,
  type CapsuleMode,
} from './capsule/capsule-rules'
import { letterDraftKey, readLetterDraft, writeLetterDraft, type LetterPendingSend } from './letter-draft'

export type ComposeStep =
  'recipient' | 'capsule' | 'editor' | 'paper' | 'envelope' | 'paper-custom' | 'envelope-custom' | 'sent'

export interface ComposeProps {
  peerCharacterId?: string
  inReplyToLetterPublicId?: string
  initialType?: string
}

const INK = /^#[\da-f]{6}$/i

/** The letter that is being written, its steps, and the draft that outlives the page. */
export function useLetterCompose(props: ComposeProps) {
  const { state, scope, actions } = useLetter()
  const mask = useEffectiveMask()
  const isTopPage = useIsTopPage()
  const toast = useToast()

  const replyTo = props.inReplyToLetterPublicId ?? ''
  // An empty initialType also falls back to 'normal', which `??` would let through.
  const typeKey = props.initialType || 'normal'
  const isCapsule = typeKey === 'time_capsule'

  const step = ref<ComposeStep>(replyTo ? 'editor' : 'recipient')
  const letter = reactive({
    peerId: props.peerCharacterId ?? '',
    mode: 'now' as CapsuleMode,
    targetAge: null as number | null,
    openingTime: '',
    tierKey: '',
    envelopeKey: '',
    paperKey: '',
    fontKey: '',
    body: '',
    /** Empty for the paper's own. */
    ink: '',
    photo: null as LetterPhotoRef | null,
    pending: null as LetterPendingSend | null,
  })
  const inlineError = ref('')
  const isTierMenuOpen = ref(false)
  const isTimeOpen = ref(false)
  const isAgeOpen = ref(false)
  /** The user acts as somebody else by now: this letter can't go on. */
  const isSwitched = ref(false)
  /** The draft store holds the sending that waits. */
  const isKept = ref(false)
  // Empty until loadDraft knows the user, the mask and the recipient; saveDraft writes nothing
  // before that.
  let draftKey = ''
  /** Rises when what was begun no longer matters. */
  let action = 0
  const leaveListeners: (() => void)[] = []

  const catalog = computed(() => state.value.catalog)
  const peer = computed(() => catalog.value.peers.find(({ characterId }) => characterId === letter.peerId))
  const tier = computed(() => catalog.value.tiers.find(({ tierKey }) => tierKey === letter.tierKey))
  const paper = computed(() => catalog.value.papers.find(({ key }) => key === letter.paperKey))
  const envelope = computed(() => catalog.value.envelopes.find(({ key }) => key === letter.envelopeKey))
  const ageRange = computed(() => capsuleAgeRange(letter.mode, peer.value?.currentAge))
  // A pending sending keeps the signature it was first sent with, even if the mask has been
  // renamed since.
  const signature = computed(() =>
    letter.pending ? (letter.pending.input.signature ?? '') : (mask.displayName.value ?? ''),
  )
  const ageSide = computed<AgeSide | undefined>(() =>
    isCapsule && letter.mode !== 'now' ? letter.mode : undefined,
  )
  const hasCatalog = computed(() => !state.value.catalogLoading && state.value.catalogError === null)
  const isReady = computed(
    () =>
      hasCatalog.value &&
      tier.value !== undefined &&
      catalog.value.types.some((type) => type.typeKey === typeKey) &&
      Boolean(letter.peerId && letter.envelopeKey && letter.paperKey),
  )

  /** Tells later whether the same thing is still wanted. */
  function beginAction(): () => boolean {
    // Each call makes the checks handed out earlier false. goToStep, chooseRecipient and
    // changeCapsuleMode raise the same counter, so moving on also cancels whatever is still
    // waiting.
    const mine = ++action
    return () => mine === action && !isSwitched.value && isTopPage.value
  }

  function applyCatalogDefaults(): void {
    const { tiers, envelopes, papers, fonts } = catalog.value
    // Takes the current key if the list still has it, then the preferred one, then the first, and
    // an empty string when the list is empty.
    const kept = (keys: string[], key: string, preferred = '') =>
      keys.find((each) => each === key) ?? keys.find((each) => each === preferred) ?? keys[0] ?? ''
    letter.tierKey = kept(
      tiers.map((each) => each.tierKey),
      letter.tierKey,
    )
    letter.envelopeKey = kept(
      envelopes.map(({ key }) => key),
      letter.envelopeKey,
    )
    letter.paperKey = kept(
      papers.map(({ key }) => key),
      letter.paperKey,
      'design_cotton',
    )
    letter.fontKey = kept(
      fonts.map((each) => each.fontKey),
      letter.fontKey,
    )
  }
  watch(catalog, applyCatalogDefaults, { immediate: true })

  function loadDraft(): void {
    const userId = getSessionUserId()
    const maskId = mask.characterId.value
    if (isSwitched.value || !userId || !maskId || !letter.peerId) return
    const key = letterDraftKey(userId, maskId, letter.peerId, replyTo, typeKey, letter.mode)
    // With the key unchanged, the letter in memory stays as it is; reading the store again could
    // put older text over what was just typed.
    if (key !== draftKey) takeDraft(key)
    const input = letter.pending?.input
    // A pending sending is repeated as it was, so the time and age shown come from its input and
    // not from the draft's own fields. Without a deliverAt the time becomes empty.
    if (input) {
      letter.openingTime = toLocalDateTimeText(input.deliverAt ?? '')
      letter.targetAge = input.targetAge ?? null
    }
    // The draft may name a tier, paper, envelope or font that the catalogue no longer has.
    applyCatalogDefaults()
  }

  function takeDraft(key: string): void {
    draftKey = key
    // Work begun for the former draft has to stop before the new one fills the letter; otherwise a
    // photo still uploading could land in the wrong letter.
    for (const leave of leaveListeners) leave()
    const draft = readLetterDraft(key)
    const photo = draft.photo as LetterPhotoRef | null | undefined
    const pending = draft.pending as LetterPendingSend | null | undefined
    // The stored value can have any shape, hence the optional chaining. A pending sending is taken
    // up only if it has an id and was meant for this same recipient and reply.
    const isSamePending =
      textOf(pending?.id) !== '' &&
      pending?.input?.peerCharacterId === letter.peerId &&
      (pending.input.inReplyToLetterPublicId ?? '') === replyTo
    Object.assign(letter, {
      photo: photo?.objectKey && photo.url ? photo : null,
      ink: INK.test(textOf(draft.textColor)) ? draft.textColor : '',
      body: textOf(draft.body),
      openingTime: textOf(draft.deliverAt),
      tierKey: textOf(draft.tierKey),
      paperKey: textOf(draft.paperKey),
      envelopeKey: textOf(draft.envelopeKey),
      fontKey: textOf(draft.fontKey),
      targetAge: Number.isInteger(draft.targetAge) ? draft.targetAge : null,
      pending: isSamePending ? pending : null,
    } satisfies Partial<Record<keyof typeof letter, unknown>>)
    isKept.value = isSamePending
  }

  function saveDraft(force = false): void {
    const isChoosing = step.value === 'recipient' || step.value === 'capsule'
    // `force` lifts only the pause during the choosing steps. After 'sent' nothing is written, or
    // the watcher could bring back a draft that removeDraft has just deleted.
    if (!draftKey || isSwitched.value || step.value === 'sent' || (isChoosing && !force)) return
    isKept.value = writeLetterDraft(draftKey, {
      textColor: letter.ink,
      photo: letter.photo,
      body: letter.body,
      signature: signature.value,
      tierKey: letter.tierKey,
      envelopeKey: letter.envelopeKey,
      paperKey: letter.paperKey,
      fontKey: letter.fontKey,
      deliverAt: letter.openingTime,
      ageSide: letter.mode === 'now' ? undefined : letter.mode,
      targetAge: letter.mode === 'now' ? null : letter.targetAge,
      pending: letter.pending,
    })
  }
  // The wrapper matters: watch passes the new values to its callback, and saveDraft would take
  // them for a truthy `force`.
  watch([letter, step, signature], () => saveDraft())
  const removeDraft = (): void => void writeLetterDraft(draftKey, null)

  function goToStep(next: ComposeStep): void {
    action += 1
    isTierMenuOpen.value = false
    inlineError.value = ''
    step.value = next
  }

  function chooseRecipient(characterId: string): void {
    action += 1
    toast.clearToast()
    isAgeOpen.value = false
    letter.peerId = characterId
  }

  const isPeerKnown = (): boolean =>
    catalog.value.peers.some(({ characterId }) => characterId === letter.peerId)
  function askForRecipient(): void {
    letter.peerId = ''
    if (step.value !== 'recipient') goToStep('recipient')
    toast.showToast('请重新选择收信人')
  }

  async function proceedFromRecipient(): Promise<void> {
    if (!isCapsule || replyTo) return proceedFromCapsule()
    // Without a known age the catalogue is loaded afresh. A failed load leaves the user on this
    // step, and a recipient who is gone has to be chosen again. An age that is still missing
    // doesn't stop the way here; openTargetAgeSheet deals with it.
    if (!peer.value?.currentAge) {
      const isWanted = beginAction()
      await actions.loadCatalog(true)
      if (!isWanted() || step.value !== 'recipient' || state.value.catalogError !== null) return
      if (!isPeerKnown()) return askForRecipient()
    }
    ensureCapsuleDefaults()
    goToStep('capsule')
  }

  function ensureCapsuleDefaults(): void {
    // The draft comes first, so that a stored opening time wins while it is still valid. Only an
    // empty, unreadable, past or too distant one is replaced by the same time tomorrow.
    loadDraft()
    if (isSwitched.value || letter.pending || isOpeningTimeValid(letter.openingTime)) return
    letter.openingTime = defaultOpeningTime()
    saveDraft(true)
  }

  function changeCapsuleMode(mode: CapsuleMode): void {
    if (letter.pending || mode === letter.mode) return
    action += 1
    toast.clearToast()
    // The order is essential. The mode is part of the draft key, so the letter is saved under the
    // old direction before the mode changes, and ensureCapsuleDefaults then loads the draft of the
    // new one.
    saveDraft(true)
    letter.mode = mode
    ensureCapsuleDefaults()
  }

  async function proceedFromCapsule(): Promise<void> {
    loadDraft()
    // A pending sending skips these checks: its opening time may have passed while it waited, and
    // it still has to reach the editor to be repeated.
    if (isCapsule && !letter.pending) {
      const problem = openingTimeProblem(letter.openingTime)
      if (problem) {
        goToStep('capsule')
        return toast.showToast(problem)
      }
      // The age in the draft may have fallen out of range since it was chosen: 35 was fine for
      // 'future' at 34, but no longer is once the recipient is 35.
      if (letter.mode !== 'now' && !isTargetAgeInRange(letter.targetAge, ageRange.value)) {
        return openTargetAgeSheet()
      }
    }
    goToStep('editor')
  }

  function openTimeSheet(): void {
    if (letter.pending || isSwitched.value) return
    toast.clearToast()
    isTimeOpen.value = true
  }
  function chooseOpeningTime(openingTime: string): void {
    if (letter.pending || isSwitched.value) return
    letter.openingTime = openingTime
    isTimeOpen.value = false
    saveDraft(true)
  }

  async function openTargetAgeSheet(): Promise<void> {
    if (letter.pending || letter.mode === 'now') return
    const isWanted = beginAction()
    const { peerId } = letter
    if (!peer.value?.currentAge) {
      await actions.loadCatalog()
      // During the load the user may have left the step or picked another recipient; the sheet
      // must not open over that.
      if (!isWanted() || step.value !== 'capsule' || letter.peerId !== peerId) return
      if (state.value.catalogError !== null) return toast.showToast('收信人资料读取失败，请重试')
      if (!peer.value?.currentAge) return toast.showToast('请先到角色资料填写当前年龄')
    }
    // The range can be null even with a known age: nobody aged 1 has an earlier age to write to.
    if (ageRange.value) isAgeOpen.value = true
    else toast.showToast('这个方向没有可选年纪，请调整玩法')
  }
  function chooseTargetAge(age: number): void {
    // Checked against the range as it is now, since the catalogue can change while the sheet is
    // open.
    if (!isTargetAgeInRange(age, ageRange.value)) return
    letter.targetAge = age
    isAgeOpen.value = false
    saveDraft(true)
  }

  /** After the recipient's profile was looked at or failed to load. */
  async function reloadRecipientProfile(): Promise<void> {
    const { peerId } = letter
    await actions.loadCatalog(true)
    // This doesn't go through beginAction, so it cancels no other waiting work and compares page,
    // identity, recipient and step itself.
    const isHere =
      isTopPage.value && !isSwitched.value && letter.peerId === peerId && step.value === 'capsule'
    if (isHere && state.value.catalogError === null && !isPeerKnown()) askForRecipient()
  }

  watch(isTopPage, (isTop) => {
    if (!isTop) isTimeOpen.value = isAgeOpen.value = false
  })
  watch(
    scope,
    () => {
      if (isSwitched.value) return
      // Saving has to come before isSwitched is set, because saveDraft does nothing afterwards.
      // draftKey still names the former identity's draft, so the text goes there. The sync flush
      // runs this during the change itself, ahead of watchers that are queued.
      saveDraft()
      isSwitched.value = true
      isTimeOpen.value = isAgeOpen.value = false
      for (const leave of leaveListeners) leave()
    },
    { flush: 'sync' },
  )

  return {
    state,
    scope,
    actions,
    mask,
    toast,
    isTopPage,
    replyTo,
    typeKey,
    isCapsule,
    step,
    letter,
    inlineError,
    isTierMenuOpen,
    isTimeOpen,
    isAgeOpen,
    isSwitched,
    isKept,
    catalog,
    peer,
    tier,
    paper,
    envelope,
    ageRange,
    signature,
    ageSide,
    isReady,
    beginAction,
    applyCatalogDefaults,
    loadDraft,
    saveDraft,
    removeDraft,
    goToStep,
    chooseRecipient,
    proceedFromRecipient,
    proceedFromCapsule,
    ensureCapsuleDefaults,
    changeCapsuleMode,
    openTimeSheet,
    chooseOpeningTime,
    openTargetAgeSheet,
    chooseTargetAge,
    reloadRecipientProfile,
    /** Called when another draft is taken up or the identity has changed. */
    onLeaveDraft: (leave: () => void) => void leaveListeners.push(leave),
  }
}

export type LetterCompose = ReturnType<typeof useLetterCompose>
