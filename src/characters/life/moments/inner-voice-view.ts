import type { CharacterMoment, MomentRecord, MomentText } from '../data/moment-records'

export interface InnerVoiceView {
  /** What is shown now. */
  text: string
  /** In the character's own words. */
  sourceText: string
  /** Empty unless it says something else than the source. */
  chineseText: string
  canToggle: boolean
  showingChinese: boolean
  toggleLabel: '原' | '译'
}

type VoicedMoment = Pick<MomentRecord, 'innerVoice' | 'innerVoiceDisplay' | 'innerVoiceZh'>

export const completedText = ({ status, text }: MomentText): string =>
  status === 'completed' ? text.trim() : ''

/** Of a record in the history, where no translation can be asked for any more. */
export function recordInnerVoiceView(
  record: VoicedMoment | null | undefined,
  wantsChinese: boolean,
): InnerVoiceView {
  const sourceText = record ? completedText(record.innerVoiceDisplay) || record.innerVoice.trim() : ''
  const translation = record ? completedText(record.innerVoiceZh) : ''
  const chineseText = sourceText && translation !== sourceText ? translation : ''
  const showingChinese = wantsChinese && chineseText !== ''
  return {
    text: showingChinese ? chineseText : sourceText,
    sourceText,
    chineseText,
    canToggle: chineseText !== '',
    showingChinese,
    toggleLabel: showingChinese ? '原' : '译',
  }
}

export function momentInnerVoiceView(
  moment: CharacterMoment | null | undefined,
  wantsChinese: boolean,
): InnerVoiceView {
  const view = recordInnerVoiceView(moment, wantsChinese)
  const canRequest = moment?.canRequestInnerVoiceZh === true && view.sourceText !== ''
  return { ...view, canToggle: view.canToggle || canRequest }
}

/** What an awaited text has come to. */
export function momentTextState({ status, text }: MomentText): 'show' | 'fail' | 'wait' {
  if (status === 'completed' && text.trim()) return 'show'
  return status === 'failed' ? 'fail' : 'wait'
}

/** What a tap on the voice button does. */
export function innerVoiceButtonAction(
  moment: Pick<CharacterMoment, 'innerVoiceAudio'> | null,
  isStalled = false,
): 'retry' | 'play' | 'request' {
  const { status = 'idle', audioUrl = '' } = moment?.innerVoiceAudio ?? {}
  if (isStalled && status === 'processing') return 'retry'
  if (audioUrl.trim()) return 'play'
  return status === 'failed' ? 'retry' : 'request'
}
