export type StorytellerId = 'inspire' | 'conduct' | 'character'

export interface YouthSandboxStoryteller {
  id: StorytellerId
  name: string
  preview: string
  /** Drawn as the portrait. */
  glyph: string
  tone: string
  /** Said first when the thread opens. */
  greeting?: string
}

export interface YouthSandboxStory {
  id: string
  contactId: StorytellerId
  /** On the chip, and what the reader says by tapping it. */
  chipTitle: string
  bubbles: readonly [string, string, string]
}

export interface YouthSandboxNote {
  id: string
  title: string
  preview: string
  body: readonly [string, string, string]
}

export interface YouthSandboxLetter {
  title: string
  dateLine: string
  paragraphs: readonly string[]
  email: string
}
