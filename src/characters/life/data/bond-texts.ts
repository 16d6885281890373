/*
 * Maps bond statuses and error codes to the sentences a user reads; a code without an entry gets
 * the general text for a failed sync.
 */
import type { BondStatus } from './npc-bond'

/** Why there is no bond to show. */
export const BOND_STATUS_TEXTS: Readonly<Record<Exclude<BondStatus, 'ready'>, string>> = {
  disabled: '此角色未开启羁绊',
  unconfigured: '暂未开放羁绊',
  no_mask: '请先配置当前身份',
  player_not_persona: '请用自己的身份查看羁绊',
}

const SYNC_FAILED = '同步羁绊失败'

const ERROR_TEXTS = new Map([
  ['relationship_npc_not_found', '角色不存在'],
  ['relationship_npc_character_id_invalid', '角色不存在'],
  ['relationship_level_thresholds_invalid', '羁绊暂时无法展示'],
  ['relationship_preview_too_many_lines', '羁绊暂时无法展示'],
  ['acting_forbidden', '当前身份无法查看羁绊'],
  ['relationship_progression_error', SYNC_FAILED],
])

/**
 * The lookup key is the error's whole message, so it must be exactly one of the codes above.
 */
export function bondErrorText(error: unknown): string {
  return ERROR_TEXTS.get(error instanceof Error ? error.message : String(error)) ?? SYNC_FAILED
}
