/** What a message may be about; the first that matches wins. */
export const TOPICS = [
  ['crisis', /不想活|想死|自杀|kill myself|want to die/i],
  // What the server makes of a picture that was sent.
  ['photo', /^(?:一|\d)张(?:\S{0,4}的)?照片/],
  ['night', /晚安|睡了|去睡|good ?night/i],
  ['morning', /早安|早上好|早呀|good morning/i],
  ['greeting', /^(你好|您好|嗨|哈喽|hello|hi|hey|在吗|在不在)[啊呀吗!！。.~？? ]*$/i],
  ['thanks', /谢谢|多谢|thank/i],
  ['love', /喜欢你|想你|爱你|miss you|love you/i],
  ['name', /我叫什么|记得我.*名字|my name\?|remember my name/i],
  ['memory', /还记得|记不记得|do you remember/i],
  ['who', /你是谁|你叫什么|做什么工作|who are you|your job/i],
  ['tired', /好累|太累|累死|困|加班|tired|exhausted/i],
  ['sad', /难过|伤心|不开心|哭|烦|郁闷|sad|upset|lonely/i],
  ['happy', /开心|高兴|太好了|哈哈|happy|great news|yay/i],
  ['sick', /生病|发烧|感冒|头疼|肚子疼|sick|headache/i],
  ['food', /吃|饿|饭|奶茶|咖啡|火锅|eat|hungry|coffee|lunch|dinner|bread/i],
  ['weather', /下雨|天气|好冷|好热|下雪|rain|weather|cold|hot today/i],
  ['work', /上班|工作|老板|开会|作业|考试|work|boss|exam|homework/i],
  ['plan', /周末|明天|今晚|一起|出去|weekend|tomorrow|tonight|together/i],
  ['doing', /在干嘛|在干什么|做什么呢|忙什么|what are you doing|what's up/i],
  ['question', /[?？]$|吗$|呢$/],
] as const

export type Topic = (typeof TOPICS)[number][0] | 'other'

export function topicOf(text: string): Topic {
  return TOPICS.find(([, pattern]) => pattern.test(text.trim()))?.[0] ?? 'other'
}

export interface Fact {
  kind: 'name' | 'likes' | 'plan'
  value: string
}

const FACTS: [Fact['kind'], RegExp][] = [
  ['name', /(?:我叫|叫我|my name is |call me )\s*([\p{L}]{1,12})/iu],
  ['likes', /(?:我(?:很|最|特别)?喜欢|i (?:really )?(?:like|love) )\s*([^，。！？,.!?你]{1,16})/iu],
  ['plan', /((?:明天|周末|下周|今晚)[^，。！？,.!?吗呢]{2,16})/u],
]

/** What the user has told about themselves, newest first. */
export function factsIn(texts: string[]): Fact[] {
  return texts
    .flatMap((text) =>
      FACTS.flatMap(([kind, pattern]) => {
        const value = pattern.exec(text)?.[1]?.trim()
        return value && !/[?？]|什么/.test(value) ? [{ kind, value }] : []
      }),
    )
    .reverse()
}
