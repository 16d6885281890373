/*
 * Lists the editor templates by key, which checkProfile uses to find a character's. The two
 * recommended-style keys share one field list, and the wish template extends it.
 */
import { BIRTH_YEAR, CHARACTER_FIELDS, FRIENDS_WORDS, PERSONA_FIELDS } from './fields'

export const EDITOR_TEMPLATES = [
  { key: 'persona-default', targetCharacterType: 'persona', fields: PERSONA_FIELDS },
  { key: 'ca_tuijian', targetCharacterType: 'npc', fields: CHARACTER_FIELDS },
  { key: 'ca_tuijian_v2', targetCharacterType: 'npc', fields: CHARACTER_FIELDS },
  {
    key: 'ca_tuijian_wish',
    targetCharacterType: 'npc',
    fields: [...CHARACTER_FIELDS, BIRTH_YEAR, FRIENDS_WORDS],
  },
]
