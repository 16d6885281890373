/*
 * Brings a character from pasted text, a card picture or a share code to the confirm page, and
 * opens chats that were moved. Both imports run through one guard that allows a single import at a
 * time and hands errors to the display fitting that import. Each wait may outlast the user's
 * interest, so the work checks afterwards whether the import view is still shown and stops
 * silently if not. Text needs the template before it can be parsed, whereas a shared card comes
 * with its profile ready.
 */
import { onBeforeUnmount, ref, useTemplateRef, watch, type Ref } from 'vue'
import { CHAT_APP_ID } from '@/apps/chat/data/chat-state'
import type { StructuredProfile } from '@/characters/data/character'
import { ROLE_SUMMARY_NPC_DEFAULT } from '@/characters/data/profile-limits'
import { useDraft } from '@/core/drafts'
import { errorSentence } from '@/core/error-sentence'
import { enterChatAtSavedTail } from '@/core/root/enter-chat-at-saved-tail'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { normalizePickedImage } from '@/ui/media/normalize-picked-image'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { characterListRefreshCounter } from '../data/character-list-refresh'
import { normalizeDetailedSettingCatalog } from '../data/detailed-setting-catalog'
import { hasSplitCandidates } from '../data/heading-sections'
import { applySplitDecisionToProfile } from '../data/heading-split'
import { useSplitDecisionPrompt } from '../stages/details/use-split-decision-prompt'
import { WISH_CREATE_TEMPLATE_KEY, type useWishConfirm } from '../wish/use-wish-confirm'
import type { WishPageView } from '../wish/wish-page-view'
import { parseImportText } from './import-text'
import { fetchShareCodeCard } from './share-code-card'

const CARD_PICTURE = { maxEdge: 1024, targetBytes: 2 * 1024 * 1024 }
const CARD_REFUSED = '这张角色卡不能导入'
const CHAT_FAILED = '暂时无法打开聊天'

/** Brings characters from elsewhere to the page on which they are confirmed. */
export function useWishImport(view: Ref<WishPageView>, confirm: ReturnType<typeof useWishConfirm>) {
  const { rp } = confirm
  const { navigate } = useShellNavigation()
  const splitPrompt = useSplitDecisionPrompt()
  const importView = useTemplateRef<{ back(): boolean; failShare(message: string): void }>('importView')
  const movePages = useTemplateRef<{ back(): boolean }>('movePages')

  const text = ref('')
  useDraft(text, () => 'character-import')
  // Empties the text after the character list was refreshed, but only for an imported character
  // whose media isn't locked.
  watch(characterListRefreshCounter, () => {
    if (confirm.isImported.value && !confirm.isMediaLocked.value) text.value = ''
  })
  const busy = ref(false)
  let cardImage: File | null = null
  let isOpeningChat = false
  let isGone = false
  onBeforeUnmount(() => (isGone = true))

  const isWanted = () => !isGone && view.value === 'import'
  // The smaller limit counts. It is worked out at each call, so importText gets the value that
  // holds after the template was loaded.
  const maxLength = () => Math.min(rp.roleSummaryMaxLength, ROLE_SUMMARY_NPC_DEFAULT)

  /** One import at a time. */
  async function run(work: () => Promise<unknown>, fail: (error: unknown) => void): Promise<void> {
    if (busy.value) return
    busy.value = true
    try {
      await work()
    } catch (error) {
      // An error is dropped once the user has left the import view, where it would no longer make
      // sense.
      if (isWanted()) fail(error)
    } finally {
      busy.value = false
    }
  }

  /** Null when the user has thought better of it. */
  async function askToSplit(profile: StructuredProfile): Promise<StructuredProfile | null> {
    const { role_summary: summary } = profile
    // Without headings to split there is nothing to ask, and the profile goes on unchanged.
    if (typeof summary !== 'string' || !hasSplitCandidates(summary)) return profile
    const decision = await splitPrompt.choose()
    if (decision === 'cancel') return null
    const fields = rp.template?.fields ?? []
    const has = (key: string) => fields.some((field) => field.key === key)
    const { detailedSettingCatalog } = fields.find(({ key }) => key === 'role_summary')?.ui ?? {}
    // The last argument names the field for the way of speaking: speaking_style if the template
    // has it, otherwise expression_style, or '' when it has neither.
    const result = applySplitDecisionToProfile(
      profile,
      normalizeDetailedSettingCatalog(detailedSettingCatalog, false),
      decision,
      (['speaking_style', 'expression_style'] as const).find(has) ?? '',
    )
    if (result.tooLong) showCwGlobalToast('这段太长，已按原样保存')
    return result.profile
  }

  async function pictureOfCard(): Promise<File | null> {
    if (!cardImage) return null
    // A picture that can't be processed costs only the avatar; the import goes on without it.
    return normalizePickedImage(cardImage, CARD_PICTURE).catch(() => {
      showCwGlobalToast('卡图头像处理失败，可在确认页手动上传')
      return null
    })
  }

  async function importText(): Promise<void> {
    await rp.loadTemplate(WISH_CREATE_TEMPLATE_KEY)
    if (!isWanted()) return
    // loadTemplate may report a failure through errorMsg without throwing, so both the message and
    // the template are checked.
    if (rp.errorMsg || !rp.template) throw new Error(rp.errorMsg || '创建模板不可用')
    const {
      displayName,
      profile: parsed,
      error,
    } = parseImportText(text.value, rp.template.fields, maxLength())
    if (error) throw new Error('导入内容格式不正确')
    // Free text lands in role_summary, so this is reached only when neither a name nor any field
    // came out.
    if (!displayName && !Object.keys(parsed).length) throw new Error('没有识别到可导入的内容')
    const profile = await askToSplit(parsed)
    // Null means that the user cancelled the question about splitting. That ends the import
    // without a message, and the text stays for another try.
    if (!profile || !isWanted()) return
    const avatarFile = await pictureOfCard()
    const candidate = { displayName, profile, avatarFile, ttsVoiceId: null, photoUrl: '', draftId: null }
    await confirm.open({ ...candidate, isImported: true }, isWanted)
  }

  async function importCard(typed: string): Promise<void> {
    const {
      code,
      editorTemplateKey: templateKey,
      structuredProfile: profile,
      ...shown
    } = await fetchShareCodeCard(typed)
    if (!isWanted()) return
    // Code, template key and profile are all needed to build the candidate; a card lacking one is
    // refused before the confirm page opens.
    if (!code || !templateKey || !profile) throw new Error(CARD_REFUSED)
    const sharedCard = { code, templateKey }
    await confirm.open({ ...shown, profile, draftId: null, isImported: true, sharedCard }, isWanted)
  }

  async function openChat(conversationLocalId: string): Promise<void> {
    // Has its own flag instead of busy, so a running import doesn't block it, while a second tap
    // does nothing.
    if (isOpeningChat) return
    if (!conversationLocalId) return showCwGlobalToast(CHAT_FAILED)
    isOpeningChat = true
    try {
      await enterChatAtSavedTail(conversationLocalId)
      // The chat is entered before the navigation, which is left out if the component went away in
      // between.
      if (!isGone) navigate(CHAT_APP_ID, 'ChatRoom', { conversationLocalId })
    } catch (error) {
      showCwGlobalToast(errorSentence(error, CHAT_FAILED))
    } finally {
      isOpeningChat = false
    }
  }

  return {
    text,
    busy,
    maxLength,
    splitPrompt,
    openChat,
    // The file stays until the next call. Null has to be passed when the text no longer belongs to
    // a picture, or the next import would use the old one as avatar.
    setCardImage: (file: File | null): void => void (cardImage = file),
    submitText: () => run(importText, (error) => showCwGlobalToast(errorSentence(error, '创建模板不可用'))),
    submitCode: (code: string) =>
      run(
        () => importCard(code),
        (error) => importView.value?.failShare(errorSentence(error, '角色卡不存在')),
      ),
    /** False lets the page close. */
    back(): boolean {
      // A missing import view counts as having nothing to go back to, so the page may close.
      if (view.value === 'import') return importView.value?.back() ?? false
      // When the move pages are at their first page, or aren't mounted, going back leads to the
      // import view and not out of the page.
      if (!movePages.value?.back()) view.value = 'import'
      return true
    },
  }
}
