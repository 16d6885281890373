/** What a message may be about; the first that matches wins. */
export const TOPICS = [
  ['crisis', /不想活|想死(?!你|我|了你)|自杀|kill myself|want to die/i],
  // What the server makes of a picture that was sent.
  ['photo', /^(?:一|\d)张(?:\S{0,4}的)?照片/],
  [
    'askPhoto',
    /(?:发|拍|来|看看|要).{0,6}(?:照片|自拍|照)|(?:send|take|show).{0,12}(?:photo|picture|selfie)/i,
  ],
  ['story', /讲.{0,4}故事|说.{0,3}(?:你的|你小时候)|tell me (?:a|about) /i],
  ['joke', /笑话|逗我|joke/i],
  ['sing', /唱(?:首|个|一|歌)|\bsing\b/i],
  ['night', /晚安|睡了|去睡|good ?night/i],
  ['morning', /早安|早上好|^早[呀啊!！~]*$|good morning/i],
  ['greeting', /^(你好|您好|嗨|哈喽|喂|hello|hi|hey|在吗|在不在|在么)[啊呀吗!！。.~？?，, ]*$/i],
  ['sorry', /对不起|抱歉|我错了|不好意思|sorry/i],
  ['thanks', /谢谢|多谢|谢啦|thank/i],
  ['miss', /想你|想死你|miss you|miss me/i],
  ['love', /喜欢你|爱你|喜欢我|爱我|love you/i],
  [
    'praise',
    /你(?:真|好|太|最)(?:好|可爱|厉害|棒|温柔|聪明|好看|有趣)|you are (?:so )?(?:sweet|great|cute|nice)/i,
  ],
  ['tease', /笨蛋|傻瓜|讨厌你|哼|你好烦|略略略|silly/i],
  ['name', /我叫什么|记得我.*名字|我是谁|my name\?|remember my name/i],
  ['memory', /还记得|记不记得|do you remember/i],
  ['who', /你是谁|你叫什么|做什么工作|介绍.{0,3}自己|who are you|your job/i],
  ['age', /你(?:今年)?(?:多大|几岁)|你的?生日|how old are you/i],
  ['where', /你(?:现在)?(?:在哪|人呢|到哪)|where are you/i],
  ['eaten', /吃(?:了|过|饭了|过饭了)?(?:吗|没|没有|么)[？?]*$|did you eat|have you eaten/i],
  ['likes', /你(?:最|平时)?(?:喜欢|爱)(?:什么|吃什么|哪|听什么|看什么)|what do you like|favou?rite/i],
  ['doing', /在干嘛|干嘛呢|在干什么|在做什么|做什么呢|忙什么|在忙|what are you doing|what's up/i],
  ['time', /几点了|几点啦|现在几点|what time is it/i],
  ['choice', /.{1,10}还是.{1,10}/],
  ['advice', /怎么办|该不该|要不要|该怎么|帮我想|给点建议|what should i do|any advice/i],
  ['opinion', /好看吗|好不好[？?]*$|怎么样[？?]*$|你觉得|你说呢|what do you think/i],
  ['come', /来找我|来接我|过来|见个面|见面吧|陪我去|出来玩|come over|see you soon/i],
  ['tired', /好累|太累|累死|累了|好困|困了|加班|熬夜|tired|exhausted/i],
  ['angry', /气死|生气|好气|火大|太过分|angry|so mad/i],
  ['scared', /害怕|紧张|担心|焦虑|不敢|scared|nervous|worried/i],
  ['sad', /难过|伤心|不开心|哭|好烦|烦死|郁闷|孤独|失恋|sad|upset|lonely/i],
  ['bored', /无聊|没事干|没意思|bored/i],
  ['laugh', /^(?:哈{2,}|hh+|233+|笑死|haha|lol)/i],
  ['happy', /开心|高兴|太好了|成功了|通过了|中奖|happy|great news|yay/i],
  ['sick', /生病|发烧|感冒|头疼|头痛|肚子疼|不舒服|sick|headache/i],
  ['food', /吃|饿|饭|奶茶|咖啡|火锅|喝|\beat|hungry|coffee|lunch|dinner|bread/i],
  ['weather', /下雨|天气|好冷|好热|下雪|刮风|rain|weather|cold|hot today/i],
  ['work', /上班|工作|老板|开会|作业|考试|论文|面试|work|boss|exam|homework/i],
  ['plan', /周末|明天|今晚|一起|出去|weekend|tomorrow|tonight|together/i],
  ['you', /^你呢|^那你|and you\?|how about you/i],
  ['ack', /^(?:嗯+|哦+|噢+|好+的?|行|可以|ok|okay|是的?|对|知道了|没有|没|不是)[吧呀啊啦~。.!！]*$/i],
  ['question', /[?？]$|吗$|呢$|^(?:what|why|how|where|who|can|do|is|are)\b/i],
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
