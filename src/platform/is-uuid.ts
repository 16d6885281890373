/**
 * Accepts UUIDs of versions 1 to 5 in either letter case, ignoring blanks around them.
 */
const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-5][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i

export const isUuid = (value: string): boolean => UUID.test(value.trim())
