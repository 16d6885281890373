/*
 * Defines the meet service with a mirrored state and hands screens that state, its actions and its
 * api.
 */
import { createMeetApp } from '@/apps/meet/data/meet-app'
import { defineService } from './app-services'
import { mirrored, mirrors } from './mirrors'

export const meetService = defineService('meet', mirrored(mirrors.meet, createMeetApp))

export function useJianmian() {
  const { actions, api } = meetService()
  return { state: mirrors.meet, actions, api }
}
