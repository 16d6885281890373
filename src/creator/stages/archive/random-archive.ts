/*
 * Fills an archive with random values, either its blanks alone or everything anew. The set from
 * wantedIn guards the known keys, while further option fields and number rows are tested on their
 * own. Most draws are handed the present value along with the pool. Results go through setField on
 * the shared flow state, so later steps can read what earlier ones wrote; the zodiac relies on
 * this. clearArchiveForReroll only empties the profile, and the fills are separate calls.
 */
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { MAX_TAGS } from '@/characters/data/tag-list'
import { HOBBY_PRESET_GROUPS, OCCUPATION_PRESET_GROUPS, presetValues } from '../../data/archive-presets'
import { clearTemplateRowFields, templateRowFields } from '../../data/archive-template-rows'
import { numberFieldBounds } from '../../data/field-settings'
import { MBTI_CODES, zodiacForBirthday } from '../../data/profile-dates'
import {
  drawDistinct,
  randomAge,
  randomBirthday,
  randomGender,
  randomInteger,
  randomOptionValue,
  randomPersonality,
  randomTagValues,
} from '../../data/random-pickers'
import { clearUnifiedArchiveFields, PERSONALITY_NOTE_KEY } from '../../data/unified-archive'
import type { CreateFlowState } from '../../flow/create-flow-state'
import { fieldsOf, isBlank, isOptionFieldBlank, optionFieldsOf, type ArchiveView } from './archive-blanks'
import { CUSTOM_LIST_KEYS, customFieldListKey, readTexts } from './pickers/custom-options'

/** Only what is missing, or everything anew. */
export type FillMode = 'supplement' | 'reroll'

const UNIFIED_KEYS = ['gender', 'personality', 'mbti', 'occupation', 'hobbies', 'age', 'birthday', 'zodiac']

const asOptions = (values: readonly string[]) => values.map((value) => ({ value, label: value }))

/** Which fields the fill may write. */
function wantedIn({ rp, unified }: ArchiveView, mode: FillMode): (key: string) => boolean {
  // The set of keys is fixed when this is called, but blankness is looked up each time a key is
  // asked for. A key outside the set is refused even in a reroll.
  const keys = new Set(templateRowFields(fieldsOf(rp)).map(({ key }) => key.trim()))
  if (unified) UNIFIED_KEYS.forEach((key) => keys.add(key))
  return (key) => keys.has(key) && (mode === 'reroll' || isBlank(rp, key))
}

/** The name stays until another one has come. */
export function clearArchiveForReroll({ rp, unified }: ArchiveView): void {
  const rowFields = templateRowFields(fieldsOf(rp))
  // Changes are gathered in a copy, and the profile is replaced once at the end.
  const cleared = { ...clearTemplateRowFields(rp.profile, fieldsOf(rp)) }
  for (const { key, inputType } of rowFields) {
    // The lists of own values go as well, or words from the old archive would still be offered.
    if (key === 'occupation' || key === 'hobbies') cleared[CUSTOM_LIST_KEYS[key]] = []
    if (key === 'personality') cleared[PERSONALITY_NOTE_KEY] = ''
    if (inputType === 'tags') cleared[customFieldListKey(key)] = []
  }
  // A unified archive has occupation and hobbies even if the template has no rows for them, so
  // their own lists are emptied in any case.
  rp.profile = unified
    ? {
        ...clearUnifiedArchiveFields(cleared),
        [CUSTOM_LIST_KEYS.occupation]: [],
        [CUSTOM_LIST_KEYS.hobbies]: [],
      }
    : cleared
}

export function fillGender(view: ArchiveView, mode: FillMode): void {
  const { rp } = view
  if (!wantedIn(view, mode)('gender')) return
  // The form's options come first. The two fallback genders serve only a unified archive;
  // otherwise the pool is empty.
  const options = rp.genderOptions.length ? rp.genderOptions : asOptions(view.unified ? ['男', '女'] : [])
  const gender = randomGender(options, rp.text('gender'))
  // Drawing the same gender again causes no write.
  if (gender !== rp.text('gender')) rp.setField('gender', gender)
}

/** Everything but the gender and the name. */
export function fillArchive(view: ArchiveView, mode: FillMode): void {
  const { rp, rows, unified } = view
  const isWanted = wantedIn(view, mode)
  // Options with a blank value are left out. Presets step in only for a unified archive whose form
  // offers nothing usable.
  const poolOf = (field: EditorTemplateField | undefined, presets: readonly string[]) => {
    const options = (field?.options ?? []).filter(({ value }) => value.trim())
    return options.length || !unified ? options : asOptions(presets)
  }
  // The value is a function, so nothing is drawn for a field that isn't wanted. An empty draw
  // leaves the field as it was.
  const draw = (key: string, value: () => string) => {
    const drawn = isWanted(key) ? value() : ''
    if (drawn) rp.setField(key, drawn)
  }

  draw('personality', () =>
    rp.personalityField ? randomPersonality(rp.personalityField, rp.text('personality')) : '',
  )
  draw('mbti', () => randomOptionValue(poolOf(rp.mbtiField, MBTI_CODES), rp.text('mbti')))
  const occupations = poolOf(rp.occupationField, presetValues(OCCUPATION_PRESET_GROUPS))
  draw('occupation', () => randomOptionValue(occupations, rp.text('occupation')))
  // When a unified archive is only being completed, stored habit_tags count as hobbies, so none
  // are added beside them.
  if (isWanted('hobbies') && (mode === 'reroll' || !unified || !readTexts(rp.profile.habit_tags).length)) {
    const pool = poolOf(rp.hobbiesField, presetValues(HOBBY_PRESET_GROUPS)).map(({ value }) => value)
    // The count is capped by the pool: with five options, five are asked for and not MAX_TAGS.
    rp.setField('hobbies', drawDistinct(pool, Math.min(MAX_TAGS, pool.length), rp.hobbies))
  }
  draw('age', () => randomAge(rp.ageBounds.min, rp.ageBounds.max, rp.text('age')))
  // Asks whether the archive has a birthday at all, not whether it is blank.
  const hasBirthday = isApplicable(view, 'birthday')
  draw('birthday', () => randomBirthday(rp.text('birthday')))
  // Has to follow the birthday, from which the sign is worked out. Without a birthday field the
  // sign is drawn from the form's options.
  draw('zodiac', () =>
    hasBirthday
      ? zodiacForBirthday(rp.text('birthday'))
      : randomOptionValue(zodiacOptions(rp), rp.text('zodiac')),
  )
  for (const field of optionFieldsOf(rp)) fillOptionField(rp, field, mode)
  for (const { kind, key, field } of rows) {
    // Number rows don't pass through isWanted, so completing has to skip the filled ones here.
    if (kind !== 'number' || (mode === 'supplement' && rp.text(key))) continue
    const { min, max } = numberFieldBounds(field)
    rp.setField(key, randomInteger(min, max, rp.text(key)))
  }
}

/**
 * Reroll mode ignores blankness, which leaves the plain question whether the key belongs to this
 * archive.
 */
const isApplicable = (view: ArchiveView, key: string) => wantedIn(view, 'reroll')(key)
const zodiacOptions = (rp: CreateFlowState) => fieldsOf(rp).find(({ key }) => key === 'zodiac')?.options ?? []

function fillOptionField(rp: CreateFlowState, field: EditorTemplateField, mode: FillMode): void {
  if (mode === 'supplement' && !isOptionFieldBlank(rp, field)) return
  const drawn =
    field.inputType === 'tags' ? randomTagValues(field) : randomOptionValue(field.options, rp.text(field.key))
  // The draw is a list for tags and a string otherwise; length covers both, and an empty result
  // doesn't wipe the field.
  if (drawn.length) rp.setField(field.key, drawn)
}
