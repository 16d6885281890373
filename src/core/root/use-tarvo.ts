/*
 * Defines the tarvo service with a mirrored state and gives screens that state, its actions and
 * its api.
 */
import { createTarvoApp } from '@/apps/tarvo/data/tarvo-app'
import { defineService } from './app-services'
import { mirrored, mirrors } from './mirrors'

export const tarvoService = defineService('tarvo', mirrored(mirrors.tarvo, createTarvoApp))

export function useTarvo() {
  const { actions, api } = tarvoService()
  return { state: mirrors.tarvo, actions, api }
}
