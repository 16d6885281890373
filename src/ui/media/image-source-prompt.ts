import { reactive, ref } from 'vue'

export interface ImageSourcePromptRequest {
  title?: string
  /** A third entry beside library and camera. */
  extra?: { key: string; text: string }
}

interface PendingRequest extends ImageSourcePromptRequest {
  resolve: (choice: string | null) => void
}

export const IMAGE_SOURCE_PROMPT_Z_INDEX = 3000
const DEFAULT_TITLE = '选择图片来源'

/** What the one sheet of the app shows, on which the user chooses where a picture comes from. */
export const imageSourcePromptState = reactive({
  open: false,
  title: DEFAULT_TITLE,
  libraryText: '从相册选择',
  cameraText: '拍照',
  cancelText: '取消',
  extraKey: '',
  extraText: '',
})

/** Changes with every request, so that the next one gets a sheet of its own. */
export const imageSourcePromptSerial = ref(0)

let current: PendingRequest | null = null
const waiting: PendingRequest[] = []

/** Resolves with `library`, `camera` or the extra entry's key; null when the user chose nothing. */
export function promptImageSource(request: ImageSourcePromptRequest = {}): Promise<string | null> {
  return new Promise((resolve) => {
    waiting.push({ ...request, resolve })
    if (!current) showNext()
  })
}

/** Called by the sheet. */
export function resolveImageSourcePrompt(choice: string | null): void {
  const answered = current
  current = null
  show(null)
  answered?.resolve(choice)
  if (!current) showNext()
}

function showNext(): void {
  current = waiting.shift() ?? null
  if (!current) return
  imageSourcePromptSerial.value++
  show(current)
}

function show(request: ImageSourcePromptRequest | null): void {
  imageSourcePromptState.open = request !== null
  imageSourcePromptState.title = request?.title?.trim() || DEFAULT_TITLE
  imageSourcePromptState.extraKey = request?.extra?.key ?? ''
  imageSourcePromptState.extraText = request?.extra?.text ?? ''
}
