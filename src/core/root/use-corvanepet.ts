/*
 * Defines the pet service with a mirrored state and gives screens that state, its actions and its
 * api.
 */
import { createPetApp } from '@/apps/companions/pet/data/pet-app'
import { defineService } from './app-services'
import { mirrored, mirrors } from './mirrors'

export const petService = defineService('pet', mirrored(mirrors.pet, createPetApp))

export function useCorvanepet() {
  const { actions, api } = petService()
  return { state: mirrors.pet, actions, api }
}
