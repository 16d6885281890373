/*
 * Fetches two texts for the menu, the newest note's title and the partner programme's name, each
 * only if the server lets its entry show. `refresh` starts both without waiting. The client
 * settings have to be loaded before it, or both entries count as hidden.
 */
import { ref } from 'vue'
import { useClientSettings } from '@/settings/data/client-settings'
import { getPartnerProgram, PARTNER_PROGRAM_DEFAULT_TITLE } from '@/settings/data/partner-program'
import { getProductUpdateNotesHeadline } from '@/settings/data/product-update-notes'

/** What the menu says in the server's words. */
export function useSettingsNews() {
  const { canShowSetting } = useClientSettings()
  const latestNoteTitle = ref('')
  const partnerTitle = ref(PARTNER_PROGRAM_DEFAULT_TITLE)

  async function refreshHeadline(): Promise<void> {
    const isShown = canShowSetting('update-notes')
    const newest = isShown ? await getProductUpdateNotesHeadline().catch(() => null) : null
    // A hidden entry, a failed call and an empty list all end as ''.
    latestNoteTitle.value = newest?.title.trim() ?? ''
  }

  async function refreshPartnerTitle(): Promise<void> {
    if (!canShowSetting('partner-program')) {
      partnerTitle.value = PARTNER_PROGRAM_DEFAULT_TITLE
      return
    }
    const program = await getPartnerProgram().catch(() => null)
    // Unlike the headline, a failed call keeps the title shown last.
    if (program) partnerTitle.value = program.title
  }

  function refresh(): void {
    void refreshHeadline()
    void refreshPartnerTitle()
  }

  return { latestNoteTitle, partnerTitle, refresh }
}
