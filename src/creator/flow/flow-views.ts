/*
 * Derives what the stages display from the flow values: fields of the loaded template, labels,
 * choices, tags, the portrait and how far it is revealed. Nearly all of it is computed from the
 * template, the profile and the phase, so it follows each change without being stored a second
 * time. Nothing here writes to the flow. While the template is still missing, the field lookups
 * give undefined and the lists built on them are empty.
 */
import { computed, type Ref } from 'vue'
import { genderFieldOptions } from '@/characters/data/gender-options'
import { picksFromPersonalityText } from '@/characters/data/personality-presets'
import { LONG_TEXT_MAX_LENGTH, ROLE_SUMMARY_NPC_DEFAULT } from '@/characters/data/profile-limits'
import { MAX_TAGS, splitTagList } from '@/characters/data/tag-list'
import { listOf } from '@/platform/read-values'
import { numberFieldBounds } from '../data/field-settings'
import {
  countCompletedBasics,
  parseBirthday,
  pronounForGender,
  zodiacForBirthday,
} from '../data/profile-dates'
import { relationshipIcon } from '../data/relationship-icons'
import type { FlowValues } from './flow-values'
import { referencePortraitFor } from './reference-portrait'

const LAST_PHASE = 8
/**
 * Takes the place of the template's bounds as long as it has no age field.
 */
const AGE_WITHOUT_FIELD = { min: 18, max: 80, defaultValue: 20, suffix: '岁' }

/**
 * Adds the unit once: both "27" and "27岁" become "27岁".
 */
const withYears = (age: string): string => (age.endsWith('岁') ? age : `${age}岁`)

/** Everything that a stage shows and that follows from what the flow holds. */
export function createFlowViews(values: FlowValues) {
  const { template, profile, text } = values
  // Looks the field up by key each time the template changes, so a newly loaded form replaces the
  // old field everywhere.
  const fieldOf = (key: string) => computed(() => template.value?.fields.find((field) => field.key === key))

  const genderField = fieldOf('gender')
  const genderOptions = computed(() => (genderField.value ? genderFieldOptions(genderField.value) : []))
  const ageField = fieldOf('age')

  const zodiac = computed(() => zodiacForBirthday(text('birthday')))
  // A birthday that can't be parsed gives an empty label; month 3 and day 5 give "3月5日".
  const birthdayLabel = computed(() => {
    const date = parseBirthday(text('birthday'))
    return date ? `${date.month}月${date.day}日` : ''
  })

  const personalityField = fieldOf('personality')
  const personalityPicks = computed(() =>
    personalityField.value ? picksFromPersonalityText(personalityField.value, text('personality')) : [],
  )
  // Text that matches no preset counts as the user's own. While the personality field is missing
  // there are no picks, so any text counts as custom then.
  const personalityIsCustom = computed(() => text('personality') !== '' && !personalityPicks.value.length)
  const occupationValues = computed(() => splitTagList(profile.value.occupation))

  const relationshipField = fieldOf('relationship')
  const quickRelationships = computed(() => {
    const { options = [], ui } = relationshipField.value ?? {}
    // Keeps the order of the pinned values, not that of the options. A pinned value without a
    // matching option contributes an empty array, which flatMap drops.
    return listOf(ui?.writerPinnedValues).flatMap(
      (value) => options.find((each) => each.value === value) ?? [],
    )
  })
  // Tells whether a relationship is among the pinned ones; a chosen one that isn't sets
  // relationshipIsMore.
  const isQuick = (value: string) => quickRelationships.value.some((option) => option.value === value)

  return {
    pronoun: computed(() => pronounForGender(profile.value.gender)),
    genderField,
    personalityField,
    mbtiField: fieldOf('mbti'),
    occupationField: fieldOf('occupation'),
    hobbiesField: fieldOf('hobbies'),
    relationshipField,
    languageField: fieldOf('common_language'),

    genderOptions,
    genderIsCustom: computed(
      () => text('gender') !== '' && !genderOptions.value.some(({ value }) => value === text('gender')),
    ),
    ageBounds: computed(() => (ageField.value ? numberFieldBounds(ageField.value) : AGE_WITHOUT_FIELD)),
    zodiac,
    birthdayLabel,
    personalityPicks,
    personalityIsCustom,
    personalityLabel: computed(() =>
      personalityIsCustom.value ? text('personality') : personalityPicks.value.join('、'),
    ),
    occupationValues,
    hobbies: computed(() =>
      listOf(profile.value.hobbies)
        .map((hobby) => String(hobby ?? ''))
        .filter(Boolean),
    ),
    hobbyMax: MAX_TAGS,
    quickRelationships,
    relationshipIsMore: computed(() => text('relationship') !== '' && !isQuick(text('relationship'))),
    relationshipIcons: computed(() =>
      Object.fromEntries(
        (relationshipField.value?.options ?? []).map(({ value }) => [value, relationshipIcon(value)]),
      ),
    ),
    roleSummaryMaxLength: computed(
      () =>
        template.value?.fields.find(({ key }) => key === 'role_summary')?.maxLength ??
        ROLE_SUMMARY_NPC_DEFAULT,
    ),
    catchphraseMaxLength: LONG_TEXT_MAX_LENGTH,
    languageLabel: computed(() => text('common_language')),
    portraitSrc: computed(
      () => (showsUpload(values) && values.previewUrl.value) || referencePortraitFor(text('gender')),
    ),
    revealProgress: computed(() => revealProgress(values)),
    traitTags: computed(() => {
      // Read once, since it decides whether there is a tag and also fills its text.
      const relationship = text('relationship')
      // Parts that don't apply become empty strings and are filtered out at the end. The age waits
      // for phase 2, so it doesn't show while it is still being chosen, and a custom personality
      // is left out because it is free text and not a short pick.
      return [
        values.phase.value >= 2 && text('age') ? withYears(text('age')) : '',
        zodiac.value,
        ...(personalityIsCustom.value ? [] : personalityPicks.value),
        text('mbti'),
        ...occupationValues.value,
        relationship && `你的${relationship}`,
      ].filter(Boolean)
    }),
  }
}

/**
 * Both conditions are needed: a flow that has just begun is in the upload phase but has no photo
 * yet, and then the reference portrait must show.
 */
const showsUpload = ({ portraitPhase, previewUrl }: Record<'portraitPhase' | 'previewUrl', Ref<string>>) =>
  portraitPhase.value === 'upload' && previewUrl.value !== ''

/** From 0 to 1: how clearly the character's picture shows already. */
function revealProgress(values: FlowValues): number {
  // A finished flow or an own photo shows fully, whatever the phase and however many basics are
  // filled in.
  if (values.finished.value || showsUpload(values)) return 1
  // In the last phase the count of basics no longer matters: a chosen style gives 0.95, anything
  // else 0.85.
  if (values.phase.value === LAST_PHASE) return values.portraitPhase.value === 'schematic' ? 0.95 : 0.85
  // Each completed basic adds about 0.118 to a start of 0.12. Three give about 0.47 and six about
  // 0.83; from seven on the cap of 0.85 holds, so basics alone never reveal the picture
  // completely.
  const completed = countCompletedBasics(values.profile.value, values.displayName.value)
  return Math.min(0.85, 0.12 + completed / 8.5)
}
