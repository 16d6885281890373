/*
 * Draws character names from the server for two callers with different needs. One roll writes the
 * name into the flow itself and reports success, the other hands the name back and remembers per
 * gender what it has already given. Both first check that the form is loaded, and both turn a
 * failed request into a toast and an empty result, so neither rejects because the fetch failed.
 */
import type { Ref } from 'vue'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { clampDisplayName } from '@/characters/data/profile-limits'
import { errorSentence } from '@/core/error-sentence'
import { getAccessToken } from '@/core/session/access'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { fetchRandomName } from '../data/random-name'
import { randomUnit } from '../data/random-pickers'
import type { FlowValues } from './flow-values'

/** How often a name for somebody without a gender is a man's. */
const MALE_SHARE = 0.7

function failureText(error: unknown): string {
  if (error instanceof Error && error.message === 'name_pool_empty') return '暂无可用姓名'
  return getAccessToken() ? errorSentence(error) : '随机名字需要登录后使用'
}

interface NameDrawParts {
  values: FlowValues
  loading: Ref<boolean>
  genderField: Ref<EditorTemplateField | undefined>
}

/** Names from the server. The caller of `rollWriterName` takes the name itself. */
export function createNameDraws({ values, loading, genderField }: NameDrawParts) {
  // Lives as long as this closure, so the names to exclude are forgotten when the draws are
  // created anew.
  const drawnByGender = new Map<string, string[]>()

  function isReady(): boolean {
    const ready = !loading.value && values.template.value !== null
    if (!ready) showCwGlobalToast('资料加载中，请稍后')
    return ready
  }

  async function draw(gender: string, exclude: readonly string[]): Promise<string> {
    try {
      return await fetchRandomName(gender, exclude)
    } catch (error) {
      showCwGlobalToast(failureText(error))
      return ''
    }
  }

  async function rollName(): Promise<boolean> {
    if (!isReady()) return false
    const gender = values.text('gender')
    if (!gender && genderField.value?.required) {
      showCwGlobalToast('请先选择性别')
      return false
    }
    // A missing gender gets this far only if the field isn't required.
    const name = await draw(gender || '其他', [])
    if (name) values.displayName.value = clampDisplayName(name)
    return name !== ''
  }

  async function rollWriterName(): Promise<string | null> {
    if (!isReady()) return null
    const chosen = values.text('gender') || (randomUnit() < MALE_SHARE ? '男' : '女')
    const gender = chosen === '男' || chosen === '女' ? chosen : '其他'
    const drawn = drawnByGender.get(gender) ?? []
    const name = await draw(gender, drawn)
    if (!name) return null
    // A repeat in spite of the exclusions starts the list over: after [A, B], drawing A leaves
    // [A], while drawing C leaves [A, B, C].
    drawnByGender.set(gender, drawn.includes(name) ? [name] : [...drawn, name])
    return name
  }

  return { rollName, rollWriterName }
}
