import { lazyPage, type AppPages } from '@/shell/navigation/app-registry'

/** Shown by every app in which a character's voice is chosen. */
export const characterVoicePages = {
  VoiceSelect: lazyPage(() => import('./library/picker/CharacterVoiceSelectPage.vue')),
  VoiceUpload: lazyPage(() => import('./library/cloning/CharacterVoiceUploadPage.vue')),
  VoiceEdit: lazyPage(() => import('./library/editor/CharacterVoiceEditPage.vue')),
} satisfies AppPages

/** Shown by the chat app. */
export const voiceCallPages = {
  VoiceCall: lazyPage(() => import('./call-page/VoiceCallPage.vue')),
  VoiceCallRecording: lazyPage(() => import('./recording-page/VoiceCallRecordingPage.vue')),
  VoiceMemo: lazyPage(() => import('./memo-page/VoiceMemoPage.vue')),
} satisfies AppPages
