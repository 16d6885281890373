import fs from 'node:fs'
import path from 'node:path'

/**
 * Everything the server remembers, in one file. Each domain owns one slice: a plain object that it
 * changes in place, followed by `changed()`. The file is written whole beside the old one and then
 * renamed, so that a stop in the middle loses nothing.
 */
export class StateFile {
  private readonly file: string
  private readonly slices: Record<string, object>
  private timer: ReturnType<typeof setTimeout> | undefined
  private waiting: (() => void)[] = []

  constructor(dir: string) {
    fs.mkdirSync(dir, { recursive: true })
    this.file = path.join(dir, 'state.json')
    this.slices = fs.existsSync(this.file) ? JSON.parse(fs.readFileSync(this.file, 'utf8')) : {}
  }

  slice<T extends object>(name: string, initial: () => T): T {
    this.slices[name] ??= initial()
    return this.slices[name] as T
  }

  changed(): void {
    this.timer ??= setTimeout(() => this.write(), 50)
  }

  /** Resolves once everything changed so far is in the file; what was promised then survives any stop. */
  written(): Promise<void> {
    if (!this.timer) return Promise.resolve()
    return new Promise((resolve) => this.waiting.push(resolve))
  }

  write(): void {
    clearTimeout(this.timer)
    this.timer = undefined
    const next = `${this.file}.next`
    fs.writeFileSync(next, JSON.stringify(this.slices))
    fs.renameSync(next, this.file)
    const waiting = this.waiting
    this.waiting = []
    for (const resolve of waiting) resolve()
  }
}
