/** What a wish says about somebody, by its words. */
export interface WishedTraits {
  gender: '女' | '男'
  occupation: string
  personality: string
  hobbies: string[]
  mbti: string
}

const GENDERS: [words: RegExp, gender: WishedTraits['gender']][] = [
  [/她|女|姐|妹|公主|太太|妻/, '女'],
  [/他|男|哥|弟|总裁|先生|少爷|骑士/, '男'],
]

const WORK: [words: RegExp, occupation: string, hobbies: string[]][] = [
  [/总裁|老板|霸道/, '创业者', ['赛车', '威士忌', '深夜加班']],
  [/做饭|厨|吃/, '厨师', ['逛菜市场', '研究菜谱', '收集餐具']],
  [/同桌|同学|校园|学/, '学生', ['篮球', '抄笔记', '校门口的小吃']],
  [/猫|狗|宠物/, '兽医', ['养猫', '散步', '拍小动物']],
  [/海|旅行|风景/, '摄影师', ['看海', '旅行', '冲洗胶片']],
  [/画|艺术/, '插画师', ['写生', '看展', '收集颜料']],
  [/歌|音乐|声音/, '歌手', ['弹吉他', '唱片', '夜骑']],
  [/深夜|晚安|失眠/, '深夜电台主播', ['收集唱片', '写信', '看星星']],
  [/书|文字|诗/, '书店店员', ['读诗', '手账', '旧书市场']],
]
const ANY_WORK: [string, string[]][] = [
  ['花店老板', ['养花', '做甜点', '早起散步']],
  ['建筑师', ['徒步', '手冲咖啡', '老房子']],
  ['音乐老师', ['弹琴', '合唱', '雨天听歌']],
]

const CHARACTERS: [words: RegExp, personality: string, mbti: string][] = [
  [/霸道|强势|冷/, '外冷内热', 'ENTJ'],
  [/嘴硬/, '率真直爽', 'ESTP'],
  [/温柔|陪|懂/, '温柔体贴', 'INFJ'],
  [/笑|开朗|阳光|有趣/, '开朗阳光', 'ENFP'],
  [/可靠|稳重|安心/, '稳重可靠', 'ISFJ'],
]

/** Where the words leave it open, chance decides, the same for the same wish. */
export function traitsOfWish(wish: string): WishedTraits {
  const chance = [...wish].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 7)
  const said = <Entry extends [RegExp, ...unknown[]]>(entries: Entry[]) =>
    entries.find(([words]) => words.test(wish))
  const [, work, hobbies] = said(WORK) ?? [null, ...ANY_WORK[chance % ANY_WORK.length]!]
  const [, personality, mbti] = said(CHARACTERS) ?? [null, '善解人意', 'INFP']
  const gender = said(GENDERS)?.[1] ?? (chance % 2 ? '女' : '男')
  return { gender, occupation: work, personality, hobbies, mbti }
}
