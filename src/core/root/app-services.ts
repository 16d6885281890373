import { createChatApp } from '@/apps/chat/data/chat-app'
import { createCollectApp } from '@/apps/collect/data/collect-app'
import { createAssistantApp } from '@/apps/companions/assistant/data/assistant-app'
import { createPetApp } from '@/apps/companions/pet/data/pet-app'
import { createTodoApp } from '@/apps/companions/todo/data/todo-app'
import { createLetterApp } from '@/apps/letters/data/letters-app'
import { createMeetApp } from '@/apps/meet/data/meet-app'
import { createStoryApp } from '@/apps/story/data/story-app'
import { createFriendCircleApp } from '@/apps/feeds/friendcircle/data/friendcircle-app'
import { createTarvoApp } from '@/apps/tarvo/data/tarvo-app'
import type { AppServiceDeps } from '@/core/app-service'
import { createTuijianApp } from '@/creator/data/tuijian-app'
import { handleIncomingRing, setIncomingCallStatusSource } from '@/voice/data/incoming-ring'

export type AppServices = ReturnType<typeof createAppServices>

/** One service a mini-app, in the order in which they are built. */
export function createAppServices(deps: AppServiceDeps) {
  const chat = createChatApp({ ...deps, onIncomingVoiceCall: handleIncomingRing })
  setIncomingCallStatusSource({
    fetchIncomingStatus: (voiceCallId) => chat.actions.fetchVoiceCallIncomingStatus(voiceCallId),
    endRejected: ({ conversationLocalId, voiceCallId }) =>
      chat.actions.endVoiceCall(conversationLocalId, voiceCallId, 'rejected'),
  })
  return {
    chat,
    story: createStoryApp(),
    meet: createMeetApp(),
    todo: createTodoApp(),
    letters: createLetterApp(),
    collect: createCollectApp(),
    tarvo: createTarvoApp(),
    friendcircle: createFriendCircleApp(),
    pet: createPetApp(),
    assistant: createAssistantApp(),
    tuijian: createTuijianApp(),
  }
}
