import { commandIdemKey, readCommand, type FrontendCommand } from './frontend-command'
import type { GatewayClient } from './gateway-client'
import { HandledCommands, type CommandStorage } from './handled-commands'

export type { FrontendCommand } from './frontend-command'

export type CommandHandler = (command: FrontendCommand) => unknown

/** Commands of the interface itself: the page's hook that each one calls, when it is installed. */
const BUILT_IN: Record<string, (payload: Record<string, unknown> | undefined) => void> = {
  'ui.toast': (payload) => {
    const text = typeof payload?.toast === 'string' ? payload.toast.trim() : ''
    if (text) callHook('__cw_toast', text)
  },
  'ui.bond_toast': (payload) => callHook('__cw_bond_toast', payload),
  'ui.bond_level': (payload) => callHook('__cw_bond_level', payload),
}

/** Hands each of the server's commands to the mini-app that it names, once. */
export class FrontendCommandRouter {
  private readonly handlers = new Map<string, CommandHandler>()
  private readonly handled: HandledCommands
  private readonly unsubscribe: () => void
  private receiptHandler: CommandHandler | null = null

  constructor(gatewayClient: Pick<GatewayClient, 'on'>, storage: CommandStorage) {
    this.handled = new HandledCommands(storage)
    this.unsubscribe = gatewayClient.on('cmd.frontend', (frame) => this.handleCommand(readCommand(frame)))
  }

  register(appId: string, handler: CommandHandler): void {
    this.handlers.set(appId, handler)
  }

  unregister(appId: string): void {
    this.handlers.delete(appId)
  }

  /** Told of every command that was handled, now or earlier. */
  setReceiptHandler(handler: CommandHandler): void {
    this.receiptHandler = handler
  }

  dispose(): void {
    this.unsubscribe()
    this.handlers.clear()
    this.receiptHandler = null
  }

  private handleCommand(command: FrontendCommand): void {
    const key = commandIdemKey(command)
    if (!key) return
    if (!this.handled.has(key)) {
      const builtIn = BUILT_IN[command.commandType]
      const handler = this.handlers.get(command.appId)
      if (builtIn) builtIn(command.payload)
      else if (handler) handler(command)
      // Left open: a later delivery may find the app's handler.
      else return
      this.handled.add(key)
    }
    this.notifyReceipt(command)
  }

  private notifyReceipt(command: FrontendCommand): void {
    // The command was handled whether or not the receipt gets through.
    Promise.resolve(this.receiptHandler?.(command)).catch(() => undefined)
  }
}

function callHook(name: string, value: unknown): void {
  const hook: unknown = Reflect.get(globalThis, name)
  if (typeof hook === 'function') hook(value)
}
