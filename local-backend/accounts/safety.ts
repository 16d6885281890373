/*
 * Handles the protective parts of an account: youth mode behind a PIN, a one-time identity check
 * and an emergency contact. Each change is checked, written through changeUser and answered with
 * the fresh account record. The PIN is stored only as a hash, and switching youth mode off needs
 * that PIN, with wrong guesses limited per user. The contact's phone has its own request for
 * dialling.
 */
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text } from '../http'
import { readIdentityCard } from './identity-card'
import { countTry, forgetTries, isLimitReached } from './limits'
import { maskName, meRecordOf } from './me-record'
import { hashSecret, secretMatches } from './secrets'
import { changeUser, userOf } from './users'

const PIN_TRIES = { times: 5, withinMs: 15 * 60_000 }
const RELATIONSHIPS = ['parent', 'spouse', 'child', 'friend', 'other']

/** Youth mode, the identity check and the emergency contact. */
export const safety: CreateDomain = (backend) => ({
  routes(app) {
    const answer = (userId: string) => ({ user: meRecordOf(backend, userId) })

    app.post('/v1/me/youth-mode/enable', async (context) => {
      const { userId } = context.get('session')
      const pin = readPin((await readJson(context)).pin)
      // Hashed before the check below, because hashing waits. From the check to the write nothing
      // waits, so of two simultaneous requests the second finds the first one's PIN and gets 409
      // instead of replacing it.
      const youthPinHash = await hashSecret(pin)
      if (userOf(backend, userId).youthPinHash) {
        throw new ApiFailure(409, 'youth_mode_already_enabled', '未成年人模式已开启')
      }
      setYouthMode(backend, userId, youthPinHash)
      return context.json(answer(userId))
    })
    app.post('/v1/me/youth-mode/disable', async (context) => {
      const { userId } = context.get('session')
      // Throws unless the PIN is right, so the line below is reached only with the correct one.
      await checkPin(backend, userId, (await readJson(context)).pin)
      setYouthMode(backend, userId, null)
      return context.json(answer(userId))
    })

    app.post('/v1/me/real-name/verify', async (context) => {
      const { userId } = context.get('session')
      const body = await readJson(context)
      // The check can be passed once; a second attempt is refused before its name and number are
      // read.
      if (userOf(backend, userId).realName) {
        throw new ApiFailure(409, 'real_name_already_verified', '该账号已完成实名认证')
      }
      const name = readName(body.realName)
      const card = readIdentityCard(text(body.certType), text(body.idNumber))
      changeUser(backend, userId, {
        realName: { ...card, nameMasked: maskName(name), verifiedAt: new Date().toISOString() },
      })
      return context.json(answer(userId))
    })

    app.put('/v1/me/emergency-contact', async (context) => {
      const { userId } = context.get('session')
      const body = await readJson(context)
      // An unknown relationship is stored as null and not refused, unlike a bad name or phone.
      const relationship = RELATIONSHIPS.find((each) => each === body.relationship) ?? null
      const emergencyContact = {
        name: readName(body.name),
        phone: readContactPhone(body.phone),
        relationship,
      }
      changeUser(backend, userId, { emergencyContact })
      return context.json(answer(userId))
    })
    app.delete('/v1/me/emergency-contact', (context) => {
      const { userId } = context.get('session')
      changeUser(backend, userId, { emergencyContact: null })
      return context.json(answer(userId))
    })
    app.get('/v1/me/emergency-contact/dial-phone', (context) => {
      const { emergencyContact } = userOf(backend, context.get('session').userId)
      if (!emergencyContact) throw new ApiFailure(404, 'emergency_contact_not_found', '尚未填写紧急联系人')
      return context.json({ phone: emergencyContact.phone })
    })
  },
})

function readPin(value: unknown): string {
  const pin = text(value)
  if (!/^\d{4,6}$/.test(pin)) throw new ApiFailure(400, 'youth_mode_pin_invalid', '密码须为 4–6 位数字')
  return pin
}

async function checkPin(backend: Backend, userId: string, typed: unknown): Promise<void> {
  const { youthPinHash } = userOf(backend, userId)
  if (!youthPinHash) throw new ApiFailure(409, 'youth_mode_not_enabled', '未成年人模式未开启')
  // A PIN of the wrong form is refused before counting, so a slip such as three digits costs none
  // of the five tries.
  const pin = readPin(typed)
  const key = `youth-pin:${userId}`
  if (isLimitReached(backend, key, PIN_TRIES)) {
    throw new ApiFailure(429, 'youth_mode_pin_locked', '尝试次数过多，请 15 分钟后再试')
  }
  // Counted before the comparison, which waits: guesses sent at the same moment would otherwise
  // all pass the limit check above.
  countTry(backend, key, PIN_TRIES)
  if (!(await secretMatches(pin, youthPinHash))) {
    throw new ApiFailure(400, 'youth_mode_pin_incorrect', '监护人密码错误，请重试')
  }
  // A correct PIN wipes the count, so four slips followed by a success leave five tries again.
  forgetTries(backend, key)
}

/**
 * Writes the hash and the visible flag in one change, so they can't disagree: a hash means
 * enabled, null means disabled. The other preferences are carried over. The preference merge in
 * me.ts drops `youthMode`, so a client can't set the flag there.
 */
function setYouthMode(backend: Backend, userId: string, youthPinHash: string | null): void {
  const { uiPrefs } = userOf(backend, userId)
  const youthMode = { enabled: youthPinHash !== null }
  changeUser(backend, userId, { youthPinHash, uiPrefs: { ...uiPrefs, youthMode } })
}

function readName(value: unknown): string {
  // Drops spaces inside the name as well, so "张 三" counts as two characters and passes.
  const name = text(value).replace(/\s/g, '')
  if (name.length < 2 || name.length > 30) throw new ApiFailure(400, 'name_invalid', '请输入正确的姓名')
  return name
}

function readContactPhone(value: unknown): string {
  // Spaces and hyphens go first, so that `+86` stands at the very start when it is cut off. A
  // prefix `86` without the plus stays, and the number is then refused as too long.
  const phone = text(value).replace(/[\s-]/g, '').replace(/^\+86/, '')
  if (!/^1[3-9]\d{9}$/.test(phone)) throw new ApiFailure(400, 'phone_invalid', '请输入正确的手机号')
  return phone
}
