import { computed, onBeforeUnmount, onMounted, ref, watch, type Ref } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { isEditableTarget } from '@/shell/navigation/editable-targets'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { pullWriterCustomLibrary } from '../data/customs/writer-customs'
import { useWishImport } from '../import/use-wish-import'
import {
  hasWishReadyNotice,
  loadWishReadyNotifications,
  markWishReadyNotificationRead,
} from '../data/wish-notices'
import { useWishRecords } from './records/use-wish-records'
import type { WishRecord } from './records/wish-record'
import { useWishConfirm, WISH_CREATE_TEMPLATE_KEY } from './use-wish-confirm'
import { useWishPager } from './use-wish-pager'
import { useWishTemplates, wishBatteryCost, wishCostRuleNotice } from './use-wish-templates'
import { useWishComposerDraft, wishComposerHasContent, wishTextForSubmit } from './wish-composer-draft'
import { fetchWishDraft, wishedTemplateId, type WishDraft } from './wish-draft'
import { useWishGenerationTask } from './wish-generation'
import type { WishPageView } from './wish-page-view'

/** The wish bottle's page: wishing, the wishes so far, and whoever came of them. */
export function useWishPage(
  pagerElement: Readonly<Ref<HTMLElement | null>>,
  openRecordsToken: () => unknown,
  importMode: boolean,
) {
  const navigation = useShellNavigation()
  const routeKey = useRouteFrameKey()
  const isTop = useIsTopPage()
  const task = useWishGenerationTask()
  const templates = useWishTemplates()
  const composer = useWishComposerDraft()

  const view = ref<WishPageView>(importMode ? 'import' : 'pager')
  const pager = useWishPager(pagerElement, () => templates.items.value.length)
  const confirm = useWishConfirm(view, (characterId) => {
    if (!records.selectedId.value) return showCreatedCharacter(characterId)
    view.value = 'record-detail'
    void records.load({ isSilent: true })
  })
  const imports = useWishImport(view, confirm)
  const fields = computed(() => confirm.rp.template?.fields ?? [])
  const records = useWishRecords({
    isShown: () => view.value === 'records' || view.value === 'record-detail',
    fields: () => fields.value,
  })
  const selectedTemplateId = ref('')
  const selectedTemplate = computed(() =>
    templates.items.value.find(({ id }) => id === selectedTemplateId.value),
  )
  const isOpeningRecord = ref(false)
  const imageCount = computed(() => composer.draft.value.images.length)
  const cost = computed(() => {
    const { generationBatteryCost, multiImageBatteryExtra } = templates
    if (pager.page.value > 0) return 0
    return wishBatteryCost(generationBatteryCost.value, multiImageBatteryExtra.value, imageCount.value)
  })

  function showPager(page = pager.page.value): void {
    pager.page.value = page
    view.value = 'pager'
  }

  function wish(): void {
    if (!wishComposerHasContent(composer.draft.value)) return showCwGlobalToast('请先许下一个愿望')
    selectedTemplateId.value = ''
    const { images } = composer.draft.value
    task.start({ mode: 'sentence', wishText: wishTextForSubmit(composer.draft.value), images })
  }

  function openTemplate(templateId: string): void {
    selectedTemplateId.value = templateId
    view.value = 'template'
  }

  function wishForTemplate(): void {
    const { id, pronoun } = selectedTemplate.value ?? {}
    if (id) task.start({ mode: 'template', sourceTemplateId: id, pronoun })
  }

  function openRecords(): void {
    records.selectedId.value = ''
    view.value = 'records'
    void records.load()
  }

  function leaveRecords(): void {
    records.selectedId.value = ''
    if (selectedTemplate.value) view.value = 'template'
    else showPager()
  }

  /** False when it came too late, or the user has gone elsewhere. */
  async function openDraft(draft: WishDraft, isWanted: () => boolean): Promise<boolean> {
    const template = templates.items.value.find(({ id }) => id === wishedTemplateId(draft))
    const isOpen = await confirm.open(
      {
        displayName: draft.displayName,
        profile: draft.structuredProfile,
        ttsVoiceId: (template ? template.prefill.ttsVoiceId : draft.ttsVoiceId) ?? null,
        photoUrl: draft.catalogPhotoUrl ?? '',
        draftId: draft.id,
        characterId: draft.characterId,
      },
      isWanted,
    )
    if (!isOpen) return false
    selectedTemplateId.value = template?.id ?? ''
    if (task.draft.value?.id === draft.id) task.clear()
    return true
  }

  async function openReadyDraft(): Promise<void> {
    const draft = task.draft.value
    const isMakingSomebody = ['confirm', 'edit', 'result'].includes(view.value)
    // Whoever isn't opened now waits among the records.
    if (!draft || isMakingSomebody) return task.clear()
    try {
      const isOpen = await openDraft(draft as WishDraft, () => task.draft.value?.id === draft.id)
      if (isOpen) records.selectedId.value = ''
    } catch (error) {
      showCwGlobalToast(errorSentence(error, '资料加载失败'))
      task.clear()
    }
  }

  async function openRecord(record: WishRecord): Promise<void> {
    void markWishReadyNotificationRead(record.id)
    records.selectedId.value = record.id
    if (record.status !== 'generated' || record.characterId) {
      view.value = 'record-detail'
      return
    }
    const isWanted = () => view.value === 'records' && records.selectedId.value === record.id
    isOpeningRecord.value = true
    try {
      const draft = await fetchWishDraft(record.id)
      if (!isWanted()) return
      if (draft.status === 'generated' && !draft.characterId) return void (await openDraft(draft, isWanted))
      showCwGlobalToast('草稿状态已变化，请刷新许愿记录')
      void records.load({ isSilent: true })
    } catch (error) {
      if (isWanted()) showCwGlobalToast(errorSentence(error, '草稿加载失败'))
    } finally {
      isOpeningRecord.value = false
    }
  }

  function closeRecord(): void {
    records.selectedId.value = ''
    view.value = 'records'
  }

  const recordAction = computed(() => {
    const { status, characterId } = records.selected.value ?? {}
    if (status === 'pending') return '许愿中'
    if (status === 'failed') return '重新许愿'
    return characterId ? '去看Ta' : ''
  })

  function actOnRecord(): void {
    const record = records.selected.value
    if (record?.characterId) return showCreatedCharacter(record.characterId)
    if (record?.status !== 'failed') return
    if (record.answers.wishText) composer.setText(record.answers.wishText)
    records.selectedId.value = selectedTemplateId.value = ''
    showPager(0)
  }

  function showCreatedCharacter(characterId: string): void {
    const props = { initialTab: 'mine', entryTab: '', focusCharacterId: characterId }
    const below = navigation.routeStack.value.at(-2)
    if (below?.appId === 'tuijian' && below.pageName === 'Layout') {
      navigation.patchRouteProps(below.routeKey, props)
      navigation.goBack()
    } else navigation.replace('tuijian', 'Layout', props)
  }

  async function leaveConfirm(): Promise<void> {
    if (!(await confirm.mayLeave()) || view.value !== 'confirm') return
    if (confirm.isImported.value) view.value = 'import'
    else if (records.selectedId.value) closeRecord()
    else if (selectedTemplate.value) view.value = 'template'
    else showPager(0)
  }

  /** False lets the page close. */
  function back(): boolean {
    const focused = document.activeElement
    if (['pager', 'import'].includes(view.value) && isEditableTarget(focused)) {
      ;(focused as HTMLElement).blur()
    } else if (view.value === 'import' || view.value === 'deepseek') return imports.back()
    else if (view.value === 'pager') {
      if (pager.page.value > 0) pager.goTo(pager.page.value - 1)
      else return false
    } else if (view.value === 'records') leaveRecords()
    else if (view.value === 'record-detail') closeRecord()
    else if (view.value === 'template') showPager()
    else if (view.value === 'edit') confirm.cancelSectionEdit()
    else if (view.value === 'result') confirm.returnFromResult()
    else if (!confirm.isBusy()) void leaveConfirm()
    return true
  }
  onBeforeUnmount(navigation.registerBackInterceptor(routeKey, back))

  function followTask(): void {
    if (!isTop.value) return
    if (task.recordsRequested.value) {
      task.consumeRecords()
      openRecords()
    } else if (task.openConfirmRequested.value) void openReadyDraft()
  }

  onMounted(async () => {
    void pullWriterCustomLibrary()
    void confirm.rp.loadTemplate(WISH_CREATE_TEMPLATE_KEY)
    loadWishReadyNotifications().catch(() => undefined) // only the dots are missing
    if (!importMode && !(await templates.loadPatiently()))
      showCwGlobalToast('许愿模板暂时不可用，仍可一句话许愿')
  })
  watch([isTop, task.recordsRequested, task.openConfirmRequested], followTask, { immediate: !importMode })
  // It may come true before the user's eyes.
  watch(
    () => view.value === 'record-detail' && hasWishReadyNotice(records.selectedId.value),
    (isSeen) => isSeen && void markWishReadyNotificationRead(records.selectedId.value),
  )
  watch(openRecordsToken, (token) => token && openRecords(), { immediate: true })
  watch(task.phase, (phase) => {
    // From then on the server has the wish.
    if (['polling', 'ready'].includes(phase) && task.source.value === 'wish') composer.reset()
    if (phase !== 'failed' || !isTop.value) return
    if (task.errorCode.value === 'template_not_found_or_not_usable') void templates.load()
    if (task.minimized.value && view.value === 'records') void records.load({ isSilent: true })
  })
  watch(imageCount, (now, before) => {
    const isOverlayShown = task.active.value && !task.minimized.value
    const notice = wishCostRuleNotice(before, now)
    if (notice && !isOverlayShown && view.value === 'pager' && pager.page.value === 0)
      showCwGlobalToast(notice)
  })

  return {
    view,
    pager,
    confirm,
    imports,
    records,
    templates,
    composer,
    fields,
    cost,
    selectedTemplate,
    isOpeningRecord,
    recordAction,
    back,
    leave: navigation.goBack,
    wish,
    openTemplate,
    wishForTemplate,
    openRecords,
    openRecord,
    actOnRecord,
  }
}
