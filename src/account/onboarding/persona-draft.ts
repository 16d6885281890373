/*
 * Defines what the onboarding form collects and turns it into the payload that creates a persona.
 * A form starts from `emptyPersonaDraft`, and `personaPayload` trims and shortens its text and
 * joins the MBTI letters through `mbtiTypeOf`.
 */
import type { CharacterEditorPayload } from '@/characters/data/character'

export const PERSONA_TEMPLATE_KEY = 'persona-default'
export const NICKNAME_MAX_LENGTH = 64
export const DEFAULT_AGE = 20

/**
 * The order of the axes is the order of the letters in the finished type.
 */
export const MBTI_AXES = [
  { key: 'energy', letters: ['I', 'E'] },
  { key: 'info', letters: ['S', 'N'] },
  { key: 'decision', letters: ['F', 'T'] },
  { key: 'life', letters: ['J', 'P'] },
] as const

/** A chosen letter an axis, '' while none is. */
export type MbtiChoice = Record<(typeof MBTI_AXES)[number]['key'], string>

/** What a new user says about themselves. */
export interface PersonaDraft {
  nickname: string
  gender: string
  age: string
  mbti: MbtiChoice
  roleSummary: string
}

export const emptyPersonaDraft = (): PersonaDraft => ({
  nickname: '',
  gender: '女',
  age: String(DEFAULT_AGE),
  mbti: { energy: '', info: '', decision: '', life: '' },
  roleSummary: '',
})

/** The four letters, once there are four. */
export function mbtiTypeOf(choice: MbtiChoice): string {
  // I, N, F and P give `INFP`; with one axis still open the result is empty, so a partial type is
  // never sent.
  const letters = MBTI_AXES.map(({ key }) => choice[key])
  return letters.every(Boolean) ? letters.join('') : ''
}

export function personaPayload(
  { nickname, gender, age, mbti, roleSummary }: PersonaDraft,
  worldbookId: string,
  roleSummaryLimit: number,
): CharacterEditorPayload {
  // Text is trimmed before it is cut, so blanks at the front don't use up the limit. An empty
  // nickname isn't refused here; the caller has to check.
  return {
    characterType: 'persona',
    displayName: nickname.trim().slice(0, NICKNAME_MAX_LENGTH),
    worldbookId,
    editorTemplateKey: PERSONA_TEMPLATE_KEY,
    structuredProfile: {
      gender,
      age,
      mbti: mbtiTypeOf(mbti),
      role_summary: roleSummary.trim().slice(0, roleSummaryLimit),
    },
  }
}
