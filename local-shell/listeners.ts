/**
 * Keeps callbacks by plugin and event name and hands each emitted event to those that match both.
 * Ids come from a counter that never goes back, so a removed id is not given out again.
 */
interface Listener {
  plugin: string
  event: string
  callback: (data: unknown) => void
}

/** The page's listeners, by the id under which it removes them. */
export function createListeners() {
  const listeners = new Map<string, Listener>()
  let count = 0

  return {
    add(plugin: string, event: string, callback: Listener['callback']): string {
      const id = `listener-${++count}`
      listeners.set(id, { plugin, event, callback })
      return id
    },
    remove: (id: string): void => void listeners.delete(id),
    removeAll(plugin: string): void {
      for (const [id, listener] of listeners) if (listener.plugin === plugin) listeners.delete(id)
    },
    emit(plugin: string, event: string, data: unknown = {}): boolean {
      // The matches are copied out first, so a callback that adds or removes listeners does not
      // change who hears this event.
      const heard = [...listeners.values()].filter((each) => each.plugin === plugin && each.event === event)
      for (const { callback } of heard) callback(data)
      return heard.length > 0
    },
  }
}
