import { ref } from 'vue'

const returnsToStandalone = ref(false)
const returnPackId = ref<string | null>(null)

/** Before the page opens on which a single sticker is added: the sticker panel opens again after it. */
export function requestStickerPanelStandaloneReturn(): void {
  returnsToStandalone.value = true
}

export function consumeStickerPanelStandaloneReturn(): boolean {
  const returns = returnsToStandalone.value
  returnsToStandalone.value = false
  return returns
}

/** The pack that the panel shows when its editor has closed. */
export function setStickerPackReturnTarget(packId: string): void {
  returnPackId.value = packId.trim() || returnPackId.value
}

export function takeStickerPackReturnTarget(): string | null {
  const packId = returnPackId.value
  returnPackId.value = null
  return packId
}
