export type IsCurrent = () => boolean

/** Counts up; what began before the last step is out of date. */
export interface Revision {
  /** Tells whether nothing newer has begun since now. */
  mark(): IsCurrent
  begin(): IsCurrent
}

export function createRevision(): Revision {
  let now = 0
  const mark = (): IsCurrent => {
    const then = now
    return () => then === now
  }
  return {
    mark,
    begin() {
      now += 1
      return mark()
    },
  }
}

export const allCurrent =
  (...checks: IsCurrent[]): IsCurrent =>
  () =>
    checks.every((isCurrent) => isCurrent())

export const errorTextOf = (error: unknown): string =>
  error instanceof Error ? error.message : String(error)
