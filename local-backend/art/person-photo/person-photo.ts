/*
 * Turns a description of somebody into a set of looks, and looks back into words or into an SVG
 * portrait. Drawing and describing both work from the looks alone, so the two agree. Features are
 * first searched for in the words, and the order of keys in the tables decides which match wins; a
 * draw by chance fills the gaps.
 */
import { chanceOf } from '../chance'
import { HAIR, type HairCut } from './hair'
import { HELD_THINGS } from './held-things'
import { PLACES } from './places'

export type Place = keyof typeof PLACES
export type HeldThing = keyof typeof HELD_THINGS

export interface PersonLooks {
  place: Place
  holds: HeldThing
  cut: HairCut
  hair: string
  skin: string
  top: string
  hasGlasses?: boolean
}

/** Colours by the name under which a description has them. */
const HAIR_COLOURS = {
  蓝黑: '#3a3340',
  黑: '#2f2623',
  深棕: '#4a3027',
  棕: '#6d4330',
  栗: '#7d4a33',
}
/**
 * Given only when the words name them; the draw by chance takes from HAIR_COLOURS alone.
 */
const DYED = {
  金: '#d9a441',
  银: '#d8d4e2',
  白: '#dcd8d4',
  灰: '#9a9794',
  红: '#a9452f',
  粉: '#d98a94',
  蓝: '#4d6286',
}
/**
 * Names are tried in this order, so a longer name has to precede the one it ends with: with 黑
 * ahead of 蓝黑, the words 蓝黑色的长发 would come out as 黑.
 */
const COLOURS = { ...DYED, ...HAIR_COLOURS }
const TOPS = {
  米白色: '#fff2dc',
  灰绿色: '#7f9b6d',
  灰蓝色: '#5f7d95',
  姜黄色: '#e0a458',
  豆沙色: '#d98a7c',
  淡紫色: '#8c7bbf',
  浅蓝色: '#b7c9d6',
  驼色: '#c98d5a',
}
const SKINS = ['#fbdec7', '#f6d2b8', '#f1c6a8', '#fbe3d1']
const MENS = { neat: '利落短发', tousled: '微乱短发', curls: '蓬松卷发' } as const
const WOMENS = {
  waves: '大波浪卷发',
  bob: '齐肩短发',
  bun: '挽起的长发',
  ponytail: '高马尾',
  long: '过肩长发',
} as const

const keysOf = <Key extends string>(table: Readonly<Record<Key, string>>) => Object.keys(table) as Key[]

/** What the words name, or else one by chance. */
function chosen<Key extends string>(
  table: Readonly<Record<Key, string>>,
  isNamed: (key: Key) => boolean,
  pick: <Item>(from: readonly Item[]) => Item,
): Key {
  // Drawn even when the words name a key, so that pick is called equally often either way and a
  // named feature does not shift the draws after it.
  const any = pick(keysOf(table))
  return keysOf(table).find(isNamed) ?? any
}

/** Somebody as described; what the words leave open is drawn by chance, the same for the same words. */
export function looksOf(
  words: string,
  gender: string,
  { place, holds }: Pick<PersonLooks, 'place' | 'holds'>,
): PersonLooks {
  const pick = chanceOf(words)
  // The colour has to lead up to hair: 黑发 counts, and so does 棕色的大波浪卷发, with four characters
  // between 的 and 发. More than six, or a comma, breaks the link, so 蓝色的毛衣，长发 does not make the
  // hair blue.
  const isHair = (name: string) => new RegExp(`${name}(?:色的?[^，。]{0,6})?(?:发|马尾)`).test(words)
  // Positions in HAIR_COLOURS: 黑 and 深棕 stand in the list twice, the others once. Reordering that
  // table changes who gets which colour.
  const ownColour = keysOf(HAIR_COLOURS)[pick([0, 1, 1, 2, 2, 3, 4])]!
  const cut =
    gender === '男'
      ? chosen(MENS, (each) => words.includes(MENS[each]) || (each === 'curls' && /卷发/.test(words)), pick)
      : chosen(WOMENS, (each) => words.includes(WOMENS[each]) || SAID_CUTS[each].test(words), pick)
  // For the glasses the draw stands left of ||, so it is made whether or not the words mention
  // them.
  return {
    place,
    holds,
    cut,
    hair: COLOURS[keysOf(COLOURS).find(isHair) ?? ownColour],
    skin: pick(SKINS),
    top: TOPS[chosen(TOPS, (each) => words.includes(each), pick)],
    hasGlasses: pick([true, false, false, false]) || /眼镜/.test(words),
  }
}

/**
 * Tried in the order of WOMENS, where long is last because 长发 also occurs in other wordings: 挽起的长发
 * has to be caught by bun first.
 */
const SAID_CUTS: Record<keyof typeof WOMENS, RegExp> = {
  waves: /波浪|卷发/,
  bob: /齐肩|中长|波波|短发/,
  bun: /丸子头|盘发|挽/,
  ponytail: /马尾/,
  long: /长发/,
}

/** The same looks in words. */
export function describeLooks({ cut, hair, top, hasGlasses }: PersonLooks, they: string): string {
  // Finding a name by its value works because no two colours share one; an unlisted colour is
  // called 黑.
  const colour = keysOf(COLOURS).find((name) => COLOURS[name] === hair) ?? '黑'
  const shirt = keysOf(TOPS).find((name) => TOPS[name] === top) ?? '米白色'
  const style = { ...MENS, ...WOMENS }[cut]
  const glasses = hasGlasses ? '，戴一副细边圆框眼镜' : ''
  return `${they}有一头${colour}色的${style}${glasses}。常穿一件${shirt}的毛衣，笑起来脸颊会先红。`
}

const GLASSES =
  '<g fill="none" stroke="#5b463c" stroke-width="3"><circle cx="-19" cy="8" r="14"/><circle cx="19" cy="8" r="14"/><path d="M-5 6q5-4 10 0M-33 5l-14-4M33 5l14-4"/></g>'

/** A photo, upright: a place that tells who it is, a face, and something in their hands. */
export function drawPersonPhoto(looks: PersonLooks): string {
  const { place, holds, cut, hair, skin, top, hasGlasses } = looks
  const { behind, front } = HAIR[cut]
  // Painted from back to front: place, hair behind, neck and clothes, head, front hair, held
  // thing. The person is enlarged 1.14 times around (180, 450), which keeps the body on the bottom
  // edge; the chin, at 190 + 59 = 249, moves up to about 221. At night the sunlight drops from 0.7
  // to 0.15.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="720" height="900" viewBox="0 0 360 450">
<defs><linearGradient id="light" x2="1" y2=".6"><stop stop-color="#fff" stop-opacity=".2"/><stop offset=".5" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-color="#3c2a24" stop-opacity=".12"/></linearGradient>
<radialGradient id="sun" cx=".16" cy=".1" r=".8"><stop stop-color="#fff7da" stop-opacity="${place === 'night' ? 0.15 : 0.7}"/><stop offset="1" stop-color="#fff7da" stop-opacity="0"/></radialGradient></defs>
${PLACES[place]}<rect width="360" height="450" fill="url(#sun)"/>
<g transform="translate(180 450) scale(1.14) translate(-180 -450)"><g transform="translate(180 190)" fill="${hair}">${behind}</g>
<path d="M154 226h52v40h8c-4 42-64 42-68 0h8z" fill="${skin}"/><path d="M154 244c15 15 37 15 52 0v14c-15 12-37 12-52 0z" fill="#8a4a30" opacity=".18"/>
<path d="M30 460C32 346 88 296 148 270C152 304 208 304 212 270C272 296 328 346 330 460Z" fill="${top}"/>
<path d="M30 460C32 346 88 296 148 270C152 304 208 304 212 270C272 296 328 346 330 460Z" fill="url(#light)"/>
<path d="M145 271C149 312 211 312 215 271" fill="none" stroke="#fffdf6" stroke-width="7" opacity=".75"/>
<g transform="translate(180 190)"><ellipse cx="-49" cy="8" rx="9" ry="12" fill="${skin}"/><ellipse cx="49" cy="8" rx="9" ry="12" fill="${skin}"/>
<path d="M-50-8C-50-60 50-60 50-8C50 32 25 59 0 59C-25 59-50 32-50-8Z" fill="${skin}"/><path d="M-50-8C-50-60 50-60 50-8C50 32 25 59 0 59C-25 59-50 32-50-8Z" fill="url(#light)" opacity=".7"/>
<path d="M-28-9q8-5 15-1M13-10q7-4 15 1" fill="none" stroke="#4a3027" stroke-width="3" stroke-linecap="round" opacity=".75"/>
<ellipse cx="-19" cy="8" rx="4.3" ry="5.2" fill="#3c2a24"/><ellipse cx="19" cy="8" rx="4.3" ry="5.2" fill="#3c2a24"/><circle cx="-17.6" cy="6" r="1.3" fill="#fff"/><circle cx="20.4" cy="6" r="1.3" fill="#fff"/>
<ellipse cx="-32" cy="22" rx="9" ry="5.6" fill="#f0968a" opacity=".42"/><ellipse cx="32" cy="22" rx="9" ry="5.6" fill="#f0968a" opacity=".42"/>
<path d="M-9 28q9 9 18 0" fill="none" stroke="#c2705c" stroke-width="3.2" stroke-linecap="round"/>${hasGlasses ? GLASSES : ''}
<g fill="${hair}">${front}</g><path d="M-32-58C-22-72-8-76 6-76" fill="none" stroke="#fff" stroke-width="4" stroke-linecap="round" opacity=".22"/></g>
${HELD_THINGS[holds](skin)}</g>
</svg>`
}
