/**
 * Shapes a titled section whose lines pair a label with its value.
 */
export interface InfoSection {
  key: string
  title: string
  lines: readonly (readonly [label: string, value: string])[]
}
