/*
 * Offers the values of one field from three sources, the form's presets, the character and the
 * account library, and writes choices back. The character's state changes first and at once; the
 * account follows through `change`, which isn't awaited and reports a failed save by itself.
 * Hobbies take a path of their own on removal, because some may stand in the profile under another
 * name.
 */
import { computed, nextTick, watch } from 'vue'
import { customValueMaxLength } from '@/characters/data/profile-limits'
import { TAG_MAX_LENGTH } from '@/characters/data/tag-list'
import { newClientId } from '@/platform/client-ids'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { addWriterCustom, deleteWriterCustom } from '../../../data/customs/writer-customs'
import { allowsCustomValue } from '../../../data/field-settings'
import { removeHobbyValue } from '../../../data/unified-archive'
import type { CreateFlowState } from '../../../flow/create-flow-state'
import {
  addCustomOption,
  collectUnlistedSelections,
  isOptionSelected,
  presetOptionsOf,
  readCustomOptions,
  removeCustomOption,
  toggleOptionValue,
} from '../pickers/custom-options'
import { customPlaceholder } from '../pickers/custom-placeholder'
import { useAccountCustoms } from './use-account-customs'

export interface CareerHobbyProps {
  rp: CreateFlowState
  kind: 'occupation' | 'hobbies'
  /** Own words are taken even where the form doesn't ask for them. */
  forceCustom?: boolean
  /** Hobbies that the character has under another name. */
  extraSelected?: readonly string[]
}

/** What can be chosen as an occupation or hobby, from the form, this character and the account. */
export function useCareerHobby(props: CareerHobbyProps, isOpen: () => boolean) {
  const { library, change } = useAccountCustoms(isOpen)
  const field = computed(() =>
    props.kind === 'occupation' ? props.rp.occupationField : props.rp.hobbiesField,
  )
  const title = computed(() => field.value?.label || (props.kind === 'occupation' ? '职业' : '爱好'))
  const presets = computed(() => presetOptionsOf(props.rp, props.kind))
  const extra = computed(() => props.extraSelected ?? [])
  const entries = computed(() => library.value[props.kind])

  // The character's values come first, then the extra ones, then the account's. The Set keeps the
  // first of equal values, and presets and empty texts drop out: with the preset 医生, the values
  // 船长, 医生, 船长 leave just 船长.
  const own = computed(() => {
    const known = new Set(presets.value.map(({ value }) => value))
    const texts = entries.value.map(({ text }) => text)
    const all = [...readCustomOptions(props.rp, props.kind), ...extra.value, ...texts]
    return [...new Set(all)].filter((value) => value && !known.has(value))
  })

  const isSelected = (value: string): boolean =>
    isOptionSelected(props.rp, props.kind, value) || (props.kind === 'hobbies' && extra.value.includes(value))

  watch(isOpen, (open) => open && collectUnlistedSelections(props.rp, props.kind), { immediate: true })

  function removeHobby(value: string): void {
    const patch = removeHobbyValue(props.rp.profile, value)
    // Tags that aren't shown here aren't changed here.
    if (patch && !extra.value.includes(value)) delete patch.habit_tags
    if (patch) props.rp.patchProfile(patch)
  }

  function toggle(value: string): void {
    // A selected hobby may be selected only through extraSelected, so it is taken out by
    // removeHobby, which can also change `habit_tags`.
    if (props.kind === 'hobbies' && isSelected(value)) removeHobby(value)
    else toggleOptionValue(props.rp, props.kind, value)
  }

  function remove(value: string): void {
    if (props.kind === 'hobbies') removeHobby(value)
    removeCustomOption(props.rp, props.kind, value)
    // The account deletes by id, so the entry is looked up by its text. A value that only this
    // character has finds no entry and causes no account call.
    const entry = entries.value.find(({ text }) => text === value)
    if (entry) void change((userId) => deleteWriterCustom(userId, entry.id))
  }

  /** The value when it now stands among the own ones. */
  async function add(typed: string): Promise<string | null> {
    const value = addCustomOption(props.rp, props.kind, typed)
    const isPreset = value !== null && presets.value.some((option) => option.value === value)
    if (value !== null && !isPreset) {
      // The library lists these entries under `hobbies`, but adding one takes the kind `hobby`.
      const kind = props.kind === 'hobbies' ? 'hobby' : props.kind
      void change((userId) => addWriterCustom(userId, kind, newClientId(), value))
    }
    // `own` also depends on props, and a parent component passes new ones down only when it
    // renders again.
    await nextTick()
    // The typed text is looked for rather than `value`, so a word that was already in the list is
    // returned too, even if addCustomOption gave null.
    if (own.value.includes(typed.trim())) return typed.trim()
    if (isPreset) showCwGlobalToast(`已选中预设：${value}`)
    return null
  }

  return {
    title,
    presets,
    own,
    isSelected,
    toggle,
    remove,
    add,
    allowsCustom: computed(() => props.forceCustom || allowsCustomValue(field.value)),
    maxLength: computed(() => customValueMaxLength(field.value) ?? TAG_MAX_LENGTH),
    placeholder: computed(() => customPlaceholder(field.value?.placeholder, title.value, '输入内容')),
  }
}
