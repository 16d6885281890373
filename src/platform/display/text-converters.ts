export type TextConverter = (text: string) => string

export interface TextConverters {
  tw: TextConverter
  hk: TextConverter
}

/** The dictionaries weigh half a megabyte compressed, so only readers of Traditional Chinese fetch them. */
export async function loadTextConverters(): Promise<TextConverters> {
  const [{ ConverterBuilder }, preset] = await Promise.all([
    import('opencc-js/core'),
    import('opencc-js/preset/cn2t'),
  ])
  const build = ConverterBuilder(preset)
  return { tw: build({ from: 'cn', to: 'tw' }), hk: build({ from: 'cn', to: 'hk' }) }
}
