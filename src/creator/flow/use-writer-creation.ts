/*
 * Turns the written form into a character and returns the chat to open. `acceptFriendRequest`
 * guards and validates, `finish` orders the steps, and `send` makes the create call. `created` is
 * the state that they share: while it is null a character is still to be made, and afterwards
 * another tap only saves the waiting personality drafts and the photo. A result kept in an earlier
 * draft comes in through `restoreCreated` and has the same effect.
 */
import { ref } from 'vue'
import { isPresetPersonalityText } from '@/characters/data/personality-presets'
import { isBondModeUpdateRequired } from '@/characters/life/data/bond-mode'
import { errorSentence } from '@/core/error-sentence'
import { isSensitiveSaveError } from '@/core/guard/save-guards'
import { bumpCharacterListRefresh } from '../data/character-list-refresh'
import type { DetailedSettingCatalog } from '../data/detailed-setting-catalog'
import { TUIJIAN_V2_TEMPLATE_KEY } from '../data/profile-dates'
import { buildStructuredSubmission } from '../data/structured-submission'
import { useTuijianCharacterSubmit, type CharacterCreateResult } from '../use-tuijian-character-submit'
import { firstWriterMissingField } from '../data/writer-missing-fields'
import type { PortraitDraft } from '../stages/portrait/portrait-draft'
import type { RelationshipBond } from '../stages/relationship/relationship-bond'
import { attemptIdFor, endRefusedAttempt } from './creation-attempt'
import type { CreateFlowState } from './create-flow-state'

interface WriterCreationParts {
  rp: CreateFlowState
  portrait: PortraitDraft
  bond: RelationshipBond
  draft: () => { saveHandoff: () => boolean; discard: () => void }
  onBlockedWords: () => void
}

/**
 * Names no stages, unlike the check in the stage walk. The role summary's catalog comes from the
 * template as untyped data, so anything but an array counts as empty.
 */
export function missingInFlow({ template, profile, displayName }: CreateFlowState) {
  const fields = template?.fields ?? []
  const catalog = fields.find(({ key }) => key === 'role_summary')?.ui.detailedSettingCatalog
  return firstWriterMissingField({
    fields,
    detailedSettingCatalog: Array.isArray(catalog) ? (catalog as DetailedSettingCatalog) : [],
    profile,
    displayName,
  })
}

/** Makes the written character, once: trying again only finishes what is left. */
export function useWriterCreation({ rp, portrait, bond, draft, onBlockedWords }: WriterCreationParts) {
  const { create, savePendingPersonalityDrafts, saveReferencePhoto } = useTuijianCharacterSubmit()
  const submitting = ref(false)
  let created: CharacterCreateResult | null = null

  // Null without a template, which `send` turns into an error.
  const submission = () =>
    rp.template && {
      displayName: rp.displayName.trim(),
      structuredProfile: buildStructuredSubmission(rp.template, rp.profile),
    }

  async function send(): Promise<CharacterCreateResult> {
    const written = submission()
    if (!written) throw new Error('创建模板不可用')
    const { personalityField: field } = rp
    const valuesOf = (options: readonly { value: string }[] = []) => options.map(({ value }) => value)
    const personality = String(written.structuredProfile.personality ?? '')
    // The attempt id is taken from the same `written` value that is sent, so the two must not be
    // built separately.
    const asked = create({
      ...written,
      clientEventId: attemptIdFor(written),
      cultivationType: bond.enabled ? 'cultivate' : null,
      personalityDrafts: rp.personalityDrafts,
      occupationPresets: valuesOf(rp.occupationField?.options),
      hobbyPresets: valuesOf(rp.hobbiesField?.options),
      personalityIsPreset: field !== undefined && isPresetPersonalityText(field, personality),
      editorTemplateKey: TUIJIAN_V2_TEMPLATE_KEY,
      ttsVoiceId: rp.ttsVoiceId,
      avatarFile: portrait.avatarFile,
      photoFile: portrait.photoFile,
      photoObjectKey: portrait.photoObjectKey,
    })
    // A side branch for tidying up: `asked` itself still rejects for the caller, which shows the
    // error.
    asked.catch(endRefusedAttempt)
    return asked
  }

  /** The chat to open, or '' when a message says why there is none. */
  async function finish(): Promise<string> {
    const { saveHandoff, discard } = draft()
    // A character exists already. If saving its drafts rejects, the `delete` below isn't reached,
    // so they still count as pending at the next tap.
    if (created) {
      await savePendingPersonalityDrafts(created)
      // What the account doesn't take now stays queued on the phone, and keeps nobody from their chat.
      delete created.pendingPersonalityDrafts
    } else {
      // Assigned only once the call has succeeded; a failure leaves null, and the next tap creates
      // again.
      created = await send()
      if (created.characterId) bumpCharacterListRefresh()
    }
    // Read after both branches: a retry has just removed the drafts and goes on to the chat, while
    // a new character may still have some waiting.
    const isPending = created.pendingPersonalityDrafts !== undefined
    // Without an id there is no chat to open. The draft is dropped unless it has to carry the
    // pending texts.
    if (!created.characterId) {
      if (isPending) saveHandoff()
      else discard()
      rp.toast('角色已创建，但缺少角色信息，请返回列表查看')
      return ''
    }
    // Stops before the chat, so that the user can tap again; that tap takes the `created` branch
    // above. The message depends on whether the drafts could also be stored on the device.
    if (isPending) {
      rp.toast(
        saveHandoff()
          ? '角色已创建，自定义备选暂未保存到账号，可再次点击重试'
          : '角色已创建，备选草稿未能保留，请留在当前页面重试',
      )
      return ''
    }
    // Nothing is pending from here on, so the stored draft can go before the photo is tried.
    discard()
    if (!created.referencePhotoSaved) {
      // Noted on `created`, so that a later tap doesn't save a stored photo again. A failure costs
      // a message but not the chat.
      created.referencePhotoSaved = await saveReferencePhoto(created)
      if (!created.referencePhotoSaved) rp.toast('角色已创建，照片没有保存，可到编辑资料重试')
    }
    if (!created.conversationLocalId) rp.toast('角色已创建，但暂时无法打开聊天，请返回列表查看')
    return created.conversationLocalId
  }

  async function acceptFriendRequest(): Promise<string> {
    if (submitting.value) return ''
    // With a character already made the fields aren't checked again, since an edit made since then
    // must not block the remaining steps.
    const problem = created ? null : rp.template ? missingInFlow(rp)?.message : '创建模板不可用'
    if (problem) {
      rp.toast(problem)
      return ''
    }
    submitting.value = true
    try {
      return await finish()
    } catch (error) {
      // Blocked words go to the caller's own handler, and an error that asks for a bond mode
      // update gets no message here.
      if (isSensitiveSaveError(error)) onBlockedWords()
      else if (!isBondModeUpdateRequired(error)) {
        rp.toast(errorSentence(error, '创建失败，请重试'))
      }
      return ''
    } finally {
      submitting.value = false
    }
  }

  return {
    submitting,
    submission,
    acceptFriendRequest,
    // A function, because `created` is reassigned and a plain property would keep its first value.
    created: () => created,
    restoreCreated: (result: CharacterCreateResult): void => void (created = result),
  }
}
