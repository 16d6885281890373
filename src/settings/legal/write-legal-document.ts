import type { LegalInline, LegalParagraph } from './legal-paragraphs'

const ORDINALS = ['一', '二', '三', '四', '五', '六', '七', '八', '九', '十', '十一', '十二', '十三', '十四']

type Section = readonly [heading: string, ...text: LegalInline[]]

/** The two lines that every document begins with; both give the same day. */
export function datedFrom(year: number, month: number, day: number): string[] {
  const date = `${year}年${month}月${day}日`
  return [`更新日期：${date}`, `生效日期：${date}`]
}

/** Each section is one paragraph: its number, its heading, then its text. */
export function numbered(sections: readonly Section[]): LegalParagraph[] {
  return sections.map(([heading, ...text], index) => {
    const inlines = [`${ORDINALS[index]}、${heading}。`, ...text]
    return inlines.every((run) => typeof run === 'string') ? inlines.join('') : { inlines }
  })
}

export const sensitive = (text: string): LegalInline => ({ mark: 'sensitive', text })
