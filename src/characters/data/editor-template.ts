import { isDictionary, listOf, textOf } from '@/platform/read-values'

export interface EditorOption {
  value: string
  label: string
  /** For a personality: what is stored when it is picked alone. */
  description?: string
  /** For a personality: its heading, and the filter tab that lists it. */
  group?: string
}

export interface PersonalityFilter {
  key: string
  label: string
}

/** Hints are read one by one, each by the part of the form that follows it. */
export type FieldHints = Record<string, unknown>

export interface FieldUi extends FieldHints {
  editor?: FieldHints
  wizard?: FieldHints
}

export interface EditorTemplateField {
  /** The profile key that the field edits. */
  key: string
  label: string
  inputType: 'text' | 'textarea' | 'tags' | 'single_select'
  required: boolean
  /** Of the fields that share this name at least one must be filled. */
  atLeastOneGroup?: string
  maxLength?: number
  options: EditorOption[]
  placeholder: string | null
  helpText: string | null
  filters?: PersonalityFilter[]
  ui: FieldUi
}

/** The form of a kind of character, field by field, in the order of display. */
export interface EditorTemplate {
  key: string
  fields: EditorTemplateField[]
}

const INPUT_TYPES = ['text', 'textarea', 'tags', 'single_select'] as const

export function readEditorTemplate(raw: unknown): EditorTemplate {
  const template = isDictionary(raw) ? raw : {}
  return { ...template, key: textOf(template.key), fields: listOf(template.fields).flatMap(readField) }
}

function readField(raw: unknown): EditorTemplateField[] {
  if (!isDictionary(raw) || !textOf(raw.key)) return []
  const ui = isDictionary(raw.ui) ? raw.ui : {}
  return [
    {
      key: textOf(raw.key),
      label: textOf(raw.label),
      inputType: INPUT_TYPES.find((type) => type === raw.inputType) ?? 'text',
      required: raw.required === true,
      options: listOf(raw.options).flatMap(readOption),
      placeholder: textOf(raw.placeholder) || null,
      helpText: textOf(raw.helpText) || null,
      ui: {
        ...ui,
        editor: isDictionary(ui.editor) ? ui.editor : undefined,
        wizard: isDictionary(ui.wizard) ? ui.wizard : undefined,
      },
      ...(textOf(raw.atLeastOneGroup) && { atLeastOneGroup: textOf(raw.atLeastOneGroup) }),
      ...(positiveWhole(raw.maxLength) && { maxLength: positiveWhole(raw.maxLength) }),
      ...(Array.isArray(raw.filters) && { filters: raw.filters.flatMap(readFilter) }),
    },
  ]
}

function readOption(raw: unknown): EditorOption[] {
  if (!isDictionary(raw) || typeof raw.value !== 'string') return []
  const { value, label, description, group } = raw
  return [
    {
      value,
      label: textOf(label) || value,
      ...(typeof description === 'string' && { description }),
      ...(typeof group === 'string' && { group }),
    },
  ]
}

function readFilter(raw: unknown): PersonalityFilter[] {
  return isDictionary(raw) ? [{ key: textOf(raw.key), label: textOf(raw.label) }] : []
}

/** The editor's own hint, else the wizard's. */
export function fieldHint({ ui }: EditorTemplateField, name: string): unknown {
  return ui.editor?.[name] ?? ui.wizard?.[name]
}

/** Undefined for anything that isn't a positive whole number; a text of digits counts as one. */
export function positiveWhole(value: unknown): number | undefined {
  const number = typeof value === 'string' && /^\s*\d+\s*$/.test(value) ? Number(value) : value
  return Number.isInteger(number) && Number(number) > 0 ? Number(number) : undefined
}
