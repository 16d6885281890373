/*
 * Turns a wish in free Chinese text into a complete character. Patterns first settle what the
 * words say: gender, trade, temperament, relationship and age. Picks seeded with the wish fill the
 * rest, so no state is kept and the same wish brings the same person. The traits are worked out
 * first, because the trade then supplies the age range, the occupation and much of the
 * description.
 */
import { zodiacForBirthday } from '../../src/creator/data/profile-dates'
import { chanceOf } from '../art/chance'
import { PERSONALITIES } from '../templates/personalities'
import { TEMPERAMENTS, type Temperament } from './temperaments'
import { TRADES, type Trade } from './trades'

/** What a wish says about somebody, by its words. */
export interface WishedTraits {
  gender: '女' | '男'
  trade: Trade
  temperament: Temperament
  occupation: string
  hobbies: string[]
  personality: string
  mbti: string
}

/**
 * The lookbehind keeps 其他 ("other") from counting as "he". The first row that matches wins, so a
 * wish that mentions both a woman and a man gives 女.
 */
const GENDERS: [words: RegExp, gender: WishedTraits['gender']][] = [
  [/(?<!其)她|女|姐|妹|公主|太太|妻|老婆|闺蜜/, '女'],
  [/(?<!其)他|男|哥|弟|总裁|先生|少爷|骑士|老公/, '男'],
]

/**
 * The order of the rows decides, not the order in the wish: 哥哥的女朋友 gives 恋人, because that row
 * comes before 哥哥.
 */
const RELATIONSHIPS: [words: RegExp, relationship: string][] = [
  [/恋人|男友|女友|男朋友|女朋友|对象|老公|老婆|谈恋爱/, '恋人'],
  [/闺蜜/, '闺蜜'],
  [/死对头|对手/, '对手'],
  [/哥哥/, '哥哥'],
  [/姐姐/, '姐姐'],
  [/弟弟/, '弟弟'],
  [/妹妹/, '妹妹'],
]
const FAMILY = ['哥哥', '姐姐', '弟弟', '妹妹']

const said = <Entry extends [RegExp, ...unknown[]]>(wish: string, entries: Entry[]) =>
  entries.find(([words]) => words.test(wish))

/** Where the words leave it open, chance decides, the same for the same wish. */
export function traitsOfWish(wish: string): WishedTraits {
  const pick = chanceOf(wish)
  // Gender and trade are drawn even when the words settle them, so the number of draws before the
  // later ones doesn't depend on the wording.
  const anyGender = pick(['女', '男'] as const)
  const anyTrade = pick(TRADES)
  const mentioned = TRADES.filter(({ words }) => words.test(wish))
  // The trade named earliest in the wish wins; without one, the drawn trade steps in. `filter` has
  // made a new array, so sorting leaves `TRADES` as it is.
  const [trade = anyTrade] = mentioned.sort((one, other) => wish.search(one.words) - wish.search(other.words))
  const fitting = TEMPERAMENTS.filter(({ personality }) => trade.natures.includes(personality))
  // A temperament named in the wish goes before the trade's natures; those limit the drawn one
  // only.
  const temperament = TEMPERAMENTS.find(({ words }) => words.test(wish)) ?? pick(fitting)
  return {
    gender: said(wish, GENDERS)?.[1] ?? anyGender,
    trade,
    temperament,
    occupation: trade.occupation,
    hobbies: trade.hobbies,
    personality: temperament.personality,
    mbti: pick(temperament.mbti),
  }
}

/** An adult, whatever the wish says. */
function ageIn(wish: string, { ages: [from, to] }: Trade, chance: number): number {
  // Without an age this is NaN, which fails both comparisons below and so leads to the trade's
  // range.
  const wanted = Number(/(\d{1,3})\s*岁/.exec(wish)?.[1])
  // For ages 24 to 35, a wished 30 stays, while 16 is below the limit of 20 and is replaced: a
  // chance of 50 gives 24 + 50 % 12 = 26. Both ends can come up. The replacement is adult as long
  // as the trade's range starts at 18 or later.
  return wanted >= Math.max(18, from - 4) && wanted <= 80 ? wanted : from + (chance % (to - from + 1))
}

const NUMBERS = Array.from({ length: 97 }, (_, at) => at)
const twoDigits = (value: number) => String(value).padStart(2, '0')

/** A whole person: everything that the form asks for, and a description in its parts by their keys. */
export function writeWishedPerson(wish: string) {
  const traits = traitsOfWish(wish)
  const { trade, temperament, gender } = traits
  const pick = chanceOf(`${wish} ${trade.occupation}`)
  // Month and day, as in 03-05 from the draws 50 and 60. Days stop at 28, so the date exists in
  // any month.
  const birthday = `${twoDigits(1 + (pick(NUMBERS) % 12))}-${twoDigits(1 + (pick(NUMBERS) % 28))}`
  const relationship = said(wish, RELATIONSHIPS)?.[1] ?? '朋友'
  const they = gender === '女' ? '她' : '他'
  // The stored texts say Ta where the pronoun goes. Only the parts pass through here, so a Ta in a
  // catchphrase or hobby would stay.
  const of = (text: string) => text.replaceAll('Ta', they)
  return {
    traits,
    profile: {
      gender,
      age: String(ageIn(wish, trade, pick(NUMBERS))),
      birthday,
      zodiac: zodiacForBirthday(birthday),
      height: String((gender === '男' ? 175 : 160) + (pick(NUMBERS) % 13)),
      mbti: traits.mbti,
      occupation: [trade.occupation],
      hobbies: trade.hobbies,
      personality:
        PERSONALITIES.find(({ value }) => value === traits.personality)?.description ?? traits.personality,
      personality_tags: temperament.tags,
      catchphrase: temperament.catchphrase,
      relationship,
      common_language: '普通话',
    },
    parts: {
      personal_experience: of(trade.past),
      speaking_style: of(temperament.speaking),
      core_personality: of(temperament.core),
      likes_dislikes: of(trade.habits),
      work: of(trade.work),
      secret: of(trade.secret),
      // Brothers and sisters haven't met by chance.
      ...(!FAMILY.includes(relationship) && { story_with_user: of(trade.meeting) }),
    } as Record<string, string>,
  }
}
