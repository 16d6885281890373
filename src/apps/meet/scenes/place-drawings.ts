const drawings = import.meta.glob<string>('./places/*.svg', { eager: true, query: '?url', import: 'default' })

/** A scene for places that nobody has taken a picture of, by the sign of the place. */
export const placeDrawing = (iconKey: string): string | undefined => drawings[`./places/${iconKey}.svg`]
