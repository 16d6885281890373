/*
 * Small helpers for making and marking elements, shared by the panels and sheets. Those that take
 * an existing element accept null and then do nothing, so callers can pass a lookup straight in.
 * Visible text and labels go through displayText on their way to the page.
 */
import { displayText } from '@/platform/display/display-text'

/**
 * Sets textContent, which also removes any child elements; a badge or icon has to be appended
 * afterwards.
 */
export function setText(element: HTMLElement | null, text: string): void {
  if (element) element.textContent = displayText(text)
}

export const setLabel = (element: HTMLElement | null, text: string): void =>
  element?.setAttribute('aria-label', displayText(text))

/** Marks a button as the chosen one, for the eye and for who listens. */
export function setActive(
  element: HTMLElement | null,
  isActive: boolean,
  attribute: 'aria-pressed' | 'aria-expanded' | 'aria-selected' = 'aria-pressed',
): void {
  element?.classList.toggle('active', isActive)
  element?.setAttribute(attribute, String(isActive))
}

export function onTap(element: HTMLElement | null, run: () => unknown): void {
  // The result of run is dropped, so it may be async, but nothing here waits for it.
  element?.addEventListener('click', () => void run())
}

/** A tap beside what a layer shows. */
export function onBackdrop(layer: HTMLElement | null, run: () => void): void {
  // Clicks on children bubble up to the layer too; comparing the target lets through only those on
  // the layer itself.
  layer?.addEventListener('click', (event) => event.target === layer && run())
}

interface ButtonParts {
  readonly className?: string
  readonly text?: string
  readonly label?: string
  readonly role?: string
  readonly data?: Readonly<Record<string, string>>
}

export function createButton(
  { className = '', text, label, role, data = {} }: ButtonParts,
  run: () => unknown,
): HTMLButtonElement {
  const button = document.createElement('button')
  // A button inside a form submits it unless it has this type.
  button.type = 'button'
  button.className = className
  if (text) setText(button, text)
  if (label) setLabel(button, label)
  if (role) button.setAttribute('role', role)
  // Keys are in camel case and become attributes: propId is found in a selector as data-prop-id.
  Object.assign(button.dataset, data)
  onTap(button, run)
  return button
}

export function createPart(className: string, text = '', tag: 'div' | 'span' = 'span'): HTMLElement {
  const part = document.createElement(tag)
  part.className = className
  setText(part, text)
  return part
}

/** A group of buttons with a name of its own. */
export function createGroup(
  className: string,
  label: string,
  role: 'group' | 'tablist' = 'group',
): HTMLElement {
  const group = createPart(className, '', 'div')
  group.setAttribute('role', role)
  setLabel(group, label)
  return group
}
