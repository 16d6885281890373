/*
 * Finds what is still lacking in a profile, together with the phase to go to and the words to
 * show. One table of checks serves every phase: legacyMissingFields filters it, and
 * firstLegacyMissingField takes the head of that same list, so both agree on the order.
 */
import type { StructuredProfile } from '@/characters/data/character'
import { listOf } from '@/platform/read-values'
import { profileText } from './profile-text'

/** What a phase of the older creation still lacks. */
export interface LegacyMissingField {
  fieldKey: string
  phase: number
  label: string
  message: string
  /** Which of the phase's two lists to show. */
  tab?: 'occupation' | 'hobbies'
}

const ALL_PHASES = [0, 1, 2, 3, 4, 5]

export function legacyMissingFields(
  profile: StructuredProfile,
  displayName: string,
  pronoun: string,
  personalityNote: string,
  phases: number | readonly number[] = ALL_PHASES,
): LegacyMissingField[] {
  const lacks = (key: string) => !profileText(profile, key)
  // Null and blank entries don't count as a hobby, so a list of them is as good as empty.
  const hasHobby = listOf(profile.hobbies).some((hobby) => String(hobby ?? '').trim())
  // Their order here is the order within a phase. Personality is settled by any one of three: the
  // text, the MBTI or the note.
  const checks: (LegacyMissingField & { isMissing: boolean })[] = [
    {
      fieldKey: 'gender',
      phase: 0,
      label: '性别',
      message: `选择${pronoun}的性别`,
      isMissing: lacks('gender'),
    },
    {
      fieldKey: 'birthday',
      phase: 1,
      label: '年龄与生日',
      message: '请选择生日',
      isMissing: lacks('birthday'),
    },
    {
      fieldKey: 'personality',
      phase: 2,
      label: '性格或 MBTI',
      message: '先填写性格或选择 MBTI',
      isMissing: lacks('personality') && lacks('mbti') && !personalityNote.trim(),
    },
    {
      fieldKey: 'occupation',
      phase: 3,
      label: '职业',
      message: '先选择职业',
      tab: 'occupation',
      isMissing: lacks('occupation'),
    },
    {
      fieldKey: 'hobbies',
      phase: 3,
      label: '爱好',
      message: '至少选择一个爱好',
      tab: 'hobbies',
      isMissing: !hasHobby,
    },
    {
      fieldKey: 'relationship',
      phase: 4,
      label: '和你的关系',
      message: '请选择和你的关系',
      isMissing: lacks('relationship'),
    },
    {
      fieldKey: 'displayName',
      phase: 5,
      label: '名字',
      message: `先给${pronoun}一个名字`,
      isMissing: !displayName.trim(),
    },
  ]
  // One number and a list are treated alike. The order given decides: [3, 0] lists occupation and
  // hobbies before gender.
  return [phases]
    .flat()
    .flatMap((phase) => checks.filter((check) => check.phase === phase && check.isMissing))
    .map(({ isMissing: _isMissing, ...missing }) => missing)
}

export function firstLegacyMissingField(
  ...given: Parameters<typeof legacyMissingFields>
): Omit<LegacyMissingField, 'label'> | null {
  // First in the order of the given phases, not the lowest one: [4, 1] asks for the relationship
  // before the birthday.
  const [first] = legacyMissingFields(...given)
  if (!first) return null
  const { label: _label, ...rest } = first
  return rest
}
