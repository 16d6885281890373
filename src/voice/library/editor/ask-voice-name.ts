/*
 * Asks for a voice name in a dialog and returns it trimmed. Blank input brings an alert and then
 * null; a missing answer gives null at once.
 */
import { useDialog } from '@/ui/dialog/use-dialog'
import { MAX_VOICE_NAME } from './voice-edit'

/** Null when the user gives none. */
export async function askVoiceName(current: string, confirmText: string): Promise<string | null> {
  const { alert, promptText } = useDialog()
  const answer = await promptText({
    title: '修改声音名称',
    defaultValue: current,
    placeholder: '声音名称',
    maxLength: MAX_VOICE_NAME,
    confirmText,
    cancelText: '取消',
  })
  const name = answer?.trim()
  if (name === '') await alert({ title: '请输入声音名称' })
  return name || null
}
