/** One page of the creation flow. */
export interface CreateStage {
  key: string
  /** With the character's pronoun. */
  title: (pronoun: string) => string
  /** The flow's phase from its first moment on. */
  entryPhase: number
  /** What the older flow checks before it goes on. */
  validationPhases: readonly number[]
  canSkip?: boolean
  /** The stage that follows when this one is skipped. */
  skipTo?: string
}

const stage = (
  key: string,
  title: string,
  entryPhase: number,
  validationPhases: number[],
  skipTo?: string,
): CreateStage => ({
  key,
  title: (pronoun) => title.replace('{pronoun}', () => pronoun),
  entryPhase,
  validationPhases,
  ...(skipTo && { canSkip: true, skipTo }),
})

export const WRITER_PROFILE_STAGE = 0
export const WRITER_DETAIL_STAGE = 1
export const WRITER_VOICE_STAGE = 2
export const WRITER_PORTRAIT_STAGE = 3
export const WRITER_BOND_STAGE = 4

export const WRITER_STAGES: readonly CreateStage[] = [
  stage('profile', '角色档案', 0, [5, 0, 1, 2, 3]),
  stage('detail', '详细设定', 6, []),
  stage('voice', '语言和声音', 7, [7]),
  stage('portrait', '{pronoun}的样子', 8, [8]),
  stage('relationship-bond', '关系和羁绊', 4, [4]),
]

export const LEGACY_STAGES: readonly CreateStage[] = [
  stage('basic', '{pronoun}是谁？', 0, [0, 1, 5]),
  stage('personality', '{pronoun}是什么性格？', 2, [2]),
  stage('life', '{pronoun}在过怎样的生活？', 3, [3]),
  stage('story', '关于{pronoun}，还有什么？', 6, [], 'relationship'),
  stage('relationship', '你们是什么关系？', 4, [4]),
  stage('voice', '{pronoun}的声音', 7, [7]),
  stage('portrait', '{pronoun}的样子', 8, [8]),
]

const STAGE_OF_FIELD: Record<string, number> = {
  gender: 0,
  birthday: 0,
  displayName: 0,
  personality: 1,
  occupation: 2,
  hobbies: 2,
}

/** Where a field that the older flow misses is filled in. */
export const legacyStageOfField = (fieldKey: string): number => STAGE_OF_FIELD[fieldKey] ?? 4
