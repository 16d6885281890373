import type { EditorTemplateField } from '@/characters/data/editor-template'
import { profileListTagLabels } from '../../data/profile-display'
import { wishDraftItem, type WishDraft, type WishTemplateItem } from '../wish-draft'

export interface WishRecord {
  id: string
  createdAtLabel: string
  status: WishDraft['status']
  characterId?: string
  answers: NonNullable<WishDraft['answers']>
  template: WishTemplateItem
  tags: string[]
}

const DAY_MS = 86_400_000
const midnightOf = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime()
const twoDigits = (value: number) => String(value).padStart(2, '0')

export function wishRecordTimeLabel(time: string, now = new Date()): string {
  const date = new Date(time)
  if (Number.isNaN(date.getTime())) return ''
  const days = Math.round((midnightOf(now) - midnightOf(date)) / DAY_MS)
  const clock = `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`
  if (days === 0) return `今天 ${clock}出现`
  if (days === 1) return `昨天 ${clock}出现`
  const year = date.getFullYear() === now.getFullYear() ? '' : `${date.getFullYear()}年`
  return `${year}${date.getMonth() + 1}月${date.getDate()}日出现`
}

export const wishRecordName = ({ status, template }: WishRecord): string =>
  template.prefill.displayName || (status === 'pending' ? '神秘角色' : '未命名角色')

export const wishRecordTimeText = ({ status, template, createdAtLabel }: WishRecord): string =>
  status === 'pending' && !template.prefill.displayName ? '正在出现' : createdAtLabel

export function wishRecordFromDraft(draft: WishDraft, fields: readonly EditorTemplateField[]): WishRecord {
  const { id, status, characterId, answers = {}, createdAt } = draft
  const template = wishDraftItem(draft)
  return {
    id,
    createdAtLabel: wishRecordTimeLabel(createdAt),
    status,
    characterId,
    answers,
    template,
    tags: profileListTagLabels(template.prefill.profile, fields).slice(0, 4),
  }
}
