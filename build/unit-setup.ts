import { config } from '@vue/test-utils'
import { afterAll } from 'vitest'
import { displayText } from '@/platform/display/display-text'

config.global.mocks = { $text: displayText }

// A timer that outlives its test file would run in a page that is gone.
const pending = new Set<ReturnType<typeof setTimeout>>()
const realSetTimeout = globalThis.setTimeout
globalThis.setTimeout = Object.assign((...timer: Parameters<typeof setTimeout>) => {
  const id = realSetTimeout(...timer)
  pending.add(id)
  return id
}, realSetTimeout) as typeof setTimeout
afterAll(() => pending.forEach((id) => clearTimeout(id)))
