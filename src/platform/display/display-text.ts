/** Every shown text passes through here. */
export function displayText(text: string): string {
  return text
}
