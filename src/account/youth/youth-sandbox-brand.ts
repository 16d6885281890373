export type YouthSandboxBrand = 'oppo' | 'xiaomi' | 'other'

export const YOUTH_SANDBOX_ENTRY_LABEL = '未成年基础功能'

const OPPO = /oppo|realme|oneplus|one plus/i
const XIAOMI = /xiaomi|redmi|\bpoco\b|miui/i

export function classifyYouthSandboxBrand(text: string): YouthSandboxBrand {
  if (OPPO.test(text)) return 'oppo'
  return XIAOMI.test(text) ? 'xiaomi' : 'other'
}

/** The model's name says more than the browser's. */
export function detectYouthSandboxBrand(device: { ua: string; modelName: string }): YouthSandboxBrand {
  return classifyYouthSandboxBrand(device.modelName.trim() || device.ua)
}

/** These makers ask for something that a locked app still offers to minors. */
export function offersYouthSandbox(brand: YouthSandboxBrand): boolean {
  return brand !== 'other'
}

export function youthLockCopyForBrand(brand: YouthSandboxBrand): {
  description: string
  showsSandboxEntry: boolean
} {
  const showsSandboxEntry = offersYouthSandbox(brand)
  const description = showsSandboxEntry
    ? '社交与对话已暂停，可使用下方适龄基础内容。'
    : 'Velmora已暂停使用。如需继续使用，请由监护人输入密码关闭本模式。'
  return { description, showsSandboxEntry }
}
