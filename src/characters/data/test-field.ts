import { readEditorTemplate, type EditorTemplateField } from './editor-template'

/** A template's field for a test, as the server would send it. */
export function testField(key: string, given: Record<string, unknown> = {}): EditorTemplateField {
  const options = Array.isArray(given.options)
    ? given.options.map((value: unknown) => (typeof value === 'string' ? { value, label: value } : value))
    : []
  const template = readEditorTemplate({ fields: [{ key, label: key, inputType: 'text', ...given, options }] })
  return template.fields[0]!
}
