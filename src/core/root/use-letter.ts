/*
 * Defines the letters service with a mirrored state and gives screens that state, its actions and
 * api, and the letter scope from the connection module.
 */
import { createLetterApp } from '@/apps/letters/data/letters-app'
import { defineService } from './app-services'
import { letterScope } from './connection'
import { mirrored, mirrors } from './mirrors'

export const lettersService = defineService('letters', mirrored(mirrors.letters, createLetterApp))

export function useLetter() {
  const { actions, api } = lettersService()
  return { state: mirrors.letters, scope: letterScope, actions, api }
}
