/*
 * Parses the sticker sprite when the module loads, which needs a DOM, and turns each symbol's
 * child elements into functions that build Vue nodes.
 */
import { h, type VNode } from 'vue'
import sprite from './stickers.svg?raw'

type Draw = () => VNode

/** Each sticker's drawing by its id; the file is read once. */
export const STICKER_DRAWINGS: ReadonlyMap<string, Draw[]> = new Map(
  [...new DOMParser().parseFromString(sprite, 'image/svg+xml').querySelectorAll('symbol')].map((symbol) => [
    symbol.id.replace('sticker-', ''),
    [...symbol.children].map(drawingOf),
  ]),
)

function drawingOf(element: Element): Draw {
  const attributes = Object.fromEntries([...element.attributes].map(({ name, value }) => [name, value]))
  const children = [...element.children].map(drawingOf)
  // Builds new vnodes at each call, since Vue doesn't allow one vnode in several places.
  return () =>
    h(
      element.tagName,
      attributes,
      children.map((draw) => draw()),
    )
}
