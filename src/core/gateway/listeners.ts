/** Handlers in the order in which they came. One that throws doesn't silence those after it. */
export class Listeners<Args extends unknown[]> {
  private readonly handlers = new Set<(...args: Args) => void>()

  add(handler: (...args: Args) => void): () => void {
    this.handlers.add(handler)
    return () => {
      this.handlers.delete(handler)
    }
  }

  emit(...args: Args): void {
    const present = [...this.handlers]
    for (const handler of present) {
      if (!this.handlers.has(handler)) continue
      try {
        handler(...args)
      } catch (error) {
        console.error('[cw-gateway] A listener failed', error)
      }
    }
  }
}
