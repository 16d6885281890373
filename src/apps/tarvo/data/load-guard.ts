export interface LoadToken {
  epoch: number
  rev: number
}

/** Tells which answer may still be written: the latest of its key, asked for since the last new epoch. */
export class LoadGuard {
  epoch = 0
  private revs = new Map<string, number>()

  begin(key: string): LoadToken {
    const rev = (this.revs.get(key) ?? 0) + 1
    this.revs.set(key, rev)
    return { epoch: this.epoch, rev }
  }

  /** As it stands, without starting anything. */
  current(key: string): LoadToken {
    return { epoch: this.epoch, rev: this.revs.get(key) ?? 0 }
  }

  live(key: string, { epoch, rev }: LoadToken): boolean {
    return epoch === this.epoch && rev === (this.revs.get(key) ?? 0)
  }

  startEpoch(): void {
    this.epoch += 1
    this.revs = new Map()
  }
}
