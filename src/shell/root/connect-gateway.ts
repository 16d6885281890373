import { isGatewaySessionInvalidConnectError } from '@/core/root/session-connection'
import { applySessionInvalidFromClient, bootstrapMeIfNeeded, useWs } from '@/core/root/session-lifecycle'
import { authSession } from '@/platform/auth-session'
import { frameDrawn } from '@/platform/frame-drawn'
import { appPhase } from './app-phase'

/** Connects for the signed-in user; a refused session ends, every other failure is the gateway's own matter. */
export async function connectGatewayForSession({ logoutOnSessionInvalid = true } = {}): Promise<void> {
  const session = authSession.value
  if (!session || appPhase.value === 'youth_locked') return
  try {
    await useWs().connect({ accessToken: session.accessToken, userId: session.userId.trim() })
  } catch (error) {
    if (logoutOnSessionInvalid && isGatewaySessionInvalidConnectError(error)) applySessionInvalidFromClient()
  }
}

/** The first connection of a page that was opened with a session. */
export async function connectAtStartup(onFailure: (error: unknown) => void): Promise<void> {
  if (!authSession.value) return
  try {
    await bootstrapMeIfNeeded()
  } catch (error) {
    onFailure(error)
    return
  }
  await frameDrawn()
  await connectGatewayForSession()
}
