export type CreatorEntry = 'manual' | 'ai' | 'writer' | 'wish' | 'import'

export interface CreatorEntryOption {
  id: CreatorEntry
  label: string
  isMain?: boolean
  icon?: string
  /** Carries a dot while a wish has come true. */
  unread?: boolean
}

/** The ways to a new character; `unified` are the phones with the newer archive. */
export function creatorEntryOptions(unified: boolean): CreatorEntryOption[] {
  return unified
    ? [
        { id: 'writer', label: '手动创建', isMain: true },
        { id: 'wish', label: '许愿创建', unread: true },
        { id: 'import', label: '导入已有设定' },
      ]
    : [
        { id: 'manual', label: '自己设定', isMain: true },
        { id: 'ai', label: 'AI 生成' },
        { id: 'writer', label: '手动创建角色', isMain: true, icon: 'ph-pencil-simple' },
        { id: 'wish', label: '许愿', icon: 'ph-magic-wand', unread: true },
      ]
}
