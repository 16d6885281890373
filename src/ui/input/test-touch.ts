type Point = [x: number, y: number]

function send(target: Element, type: string, points: Point[]): boolean {
  const event = new Event(type, { bubbles: true, cancelable: true })
  Object.assign(event, { touches: points.map(([clientX, clientY]) => ({ clientX, clientY })) })
  return !target.dispatchEvent(event)
}

/** Drags one finger along the points and tells which moves the page took for itself. */
export function drag(target: Element, [first, ...moves]: Point[]): boolean[] {
  if (first) send(target, 'touchstart', [first])
  const taken = moves.map((point) => send(target, 'touchmove', [point]))
  send(target, 'touchend', [])
  return taken
}
