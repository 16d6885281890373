import { looksOf, type PersonLooks } from '../art/person-photo/person-photo'
import { TRADES } from './trades'

type Surroundings = Pick<PersonLooks, 'place' | 'holds'>

/** For work that no wish brings. */
const OTHER_WORK: [words: RegExp, surroundings: Surroundings][] = [
  [/学生|教师|老师|作家|编辑|记者|研究|翻译/, { place: 'books', holds: 'book' }],
  [/设计|画|艺术|陶艺/, { place: 'studio', holds: 'brush' }],
  [/艺人|演员|音乐|舞/, { place: 'records', holds: 'microphone' }],
  [/医|护士|心理/, { place: 'clinic', holds: 'cup' }],
  [/厨|甜点|咖啡|调酒|面包/, { place: 'kitchen', holds: 'cup' }],
  [/导演|摄影/, { place: 'sea', holds: 'camera' }],
  [/健身|教练|向导|消防/, { place: 'hills', holds: 'backpack' }],
  [/程序|创业|警察|飞行|建筑|会计|经理/, { place: 'office', holds: 'cup' }],
]
const AT_HOME: Surroundings = { place: 'plants', holds: 'cup' }

/** How somebody looks in a photo, by all that is written of them: work puts them into its place. */
export function looksFromText(words: string, gender = /男/.test(words) ? '男' : '女'): PersonLooks {
  const surroundings =
    TRADES.find(({ occupation }) => words.includes(occupation)) ??
    OTHER_WORK.find(([work]) => work.test(words))?.[1] ??
    TRADES.find((trade) => trade.words.test(words)) ??
    AT_HOME
  return looksOf(words, gender, surroundings)
}
