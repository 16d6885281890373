import path from 'node:path'

export interface BackendSettings {
  /** Folder that holds everything the server remembers. */
  stateDir: string
  /** Answers without the pauses that make characters feel human; for tests. */
  instant: boolean
  /** Codes and links that go out by mail or message also come back in the answer, for the page to show. */
  showsCodes?: boolean
}

export function settingsFromEnvironment(env: NodeJS.ProcessEnv = process.env): BackendSettings {
  return {
    stateDir: path.resolve(env.LOCAL_STATE ?? '.local'),
    instant: env.LOCAL_INSTANT === '1',
    showsCodes: env.LOCAL_SHOW_CODES === '1',
  }
}
