import { createHash, randomBytes, randomInt, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'

const derive = promisify(scrypt) as (secret: string, salt: Buffer, length: number) => Promise<Buffer>
const LENGTH = 32

/** For what people type: passwords, codes and PINs. */
export async function hashSecret(secret: string): Promise<string> {
  const salt = randomBytes(16)
  return `${salt.toString('base64url')}.${(await derive(secret, salt, LENGTH)).toString('base64url')}`
}

/** Takes as long without a stored hash as with one, so that the time tells nothing about an account. */
export async function secretMatches(secret: string, stored: string | null | undefined): Promise<boolean> {
  const [salt = '', hash = ''] = (stored ?? '').split('.')
  const derived = await derive(secret, Buffer.from(salt, 'base64url'), LENGTH)
  const wanted = Buffer.from(hash, 'base64url')
  return wanted.length === LENGTH && timingSafeEqual(derived, wanted)
}

export const newToken = (): string => randomBytes(32).toString('base64url')

/** Enough for random tokens, which nobody can guess from their hash. */
export const hashToken = (token: string): string => createHash('sha256').update(token).digest('base64url')

export const newCode = (): string => String(randomInt(1_000_000)).padStart(6, '0')
