import { lazyPage, type AppPages } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

/** Shown by every app in which a character's voice is chosen. */
export const characterVoicePages: AppPages = {
  VoiceSelect: placeholderPage('选择声音'),
  VoiceUpload: placeholderPage('复刻声音'),
  VoiceEdit: placeholderPage('编辑声音'),
}

/** Shown by the chat app. */
export const voiceCallPages: AppPages = {
  VoiceCall: lazyPage(() => import('./call-page/VoiceCallPage.vue')),
  VoiceCallRecording: lazyPage(() => import('./recording-page/VoiceCallRecordingPage.vue')),
  VoiceMemo: placeholderPage('语音留言'),
}
