/*
 * Defines the assistant service with a mirrored state and gives screens that state, its actions
 * and its api.
 */
import { createAssistantApp } from '@/apps/companions/assistant/data/assistant-app'
import { defineService } from './app-services'
import { mirrored, mirrors } from './mirrors'

export const assistantService = defineService('assistant', mirrored(mirrors.assistant, createAssistantApp))

export function useZovadudureveviv() {
  const { actions, api } = assistantService()
  return { state: mirrors.assistant, actions, api }
}
