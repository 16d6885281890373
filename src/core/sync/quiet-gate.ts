/**
 * Lets background work begin only once a connection has been quiet for a while, and one participant at a
 * time. A fresh connect and a return to the foreground start the quiet window; a reconnect doesn't.
 */
const QUIET_MS = 30_000

const gate = {
  state: 'idle' as 'idle' | 'quiet' | 'open',
  paused: false,
  connectedOnce: false,
  freshConnectPending: false,
  holder: null as string | null,
  waiting: new Set<string>(),
  participants: new Map<string, () => void>(),
  timer: undefined as ReturnType<typeof setTimeout> | undefined,
}

export function registerQuietGateParticipant(name: string, trigger: () => void): void {
  gate.participants.set(name, trigger)
}

export function isQuietGateOpen(): boolean {
  return gate.state === 'open'
}

/**
 * Leaves `holder` alone: work already begun goes on and must still release the gate.
 */
function toIdle(): void {
  clearTimeout(gate.timer)
  gate.state = 'idle'
}

function startQuietWindow(): void {
  // Restarting drops the former timer, so the full 30 seconds count again.
  clearTimeout(gate.timer)
  gate.state = 'quiet'
  gate.timer = setTimeout(() => {
    if (gate.state !== 'quiet' || gate.paused) return
    gate.state = 'open'
    // Everyone is called next, so names left from before would only be called a second time by a
    // later release.
    gate.waiting.clear()
    triggerAll()
  }, QUIET_MS)
}

function triggerAll(): void {
  for (const trigger of gate.participants.values()) trigger()
}

export function markGatewayFreshConnect(): void {
  // Set this before noteGatewayConnected, which uses it up. Without it, a connect at an open gate
  // counts as a reconnect and triggers everyone at once.
  gate.freshConnectPending = true
  toIdle()
}

export function noteGatewayConnected(): void {
  gate.connectedOnce = true
  const fresh = gate.freshConnectPending
  gate.freshConnectPending = false
  // The connection is noted even while paused, because resuming starts a window only if there has
  // been one.
  if (gate.paused) return
  // A reconnect during the quiet window matches neither branch and leaves the timer running: 20
  // seconds in, the gate still opens 10 seconds later.
  if (fresh || gate.state === 'idle') startQuietWindow()
  else if (gate.state === 'open') triggerAll()
}

export function pauseQuietGate(): void {
  gate.paused = true
  toIdle()
}

export function resumeQuietGate(): void {
  if (!gate.paused) return
  gate.paused = false
  if (gate.connectedOnce) startQuietWindow()
}

export function acquireQuietGate(name: string): boolean {
  if (gate.state !== 'open' || gate.holder) {
    // A set holds a name once however often it's refused, and hands names out in the order they
    // were added.
    gate.waiting.add(name)
    return false
  }
  gate.holder = name
  gate.waiting.delete(name)
  return true
}

export function requeueQuietGate(name: string): void {
  gate.waiting.add(name)
}

export function releaseQuietGate(name: string): void {
  if (gate.holder !== name) return
  gate.holder = null
  if (gate.state !== 'open') return
  const [next] = gate.waiting
  if (next === undefined) return
  // Removed before the call, because the trigger may ask for the gate at once and, if refused,
  // must be able to wait again.
  gate.waiting.delete(next)
  gate.participants.get(next)?.()
}
