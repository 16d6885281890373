/*
 * Holds what characters say in the chat, as five manners of speaking, and the Chinese for the
 * English sentences. An answer is found by manner, then by topic, and is a list of bubbles that
 * belong together. Three manners are written for one friend each, while `gentle` and `lively`
 * serve characters without lines of their own and so take the name from `{self}`. `TRANSLATIONS`
 * merges the entries of other modules first, so a sentence listed directly in it wins over the
 * same key from them.
 */
import { FOREIGN_FIRST_WORDS } from './first-words'
import { LETTER_TRANSLATIONS } from './letters'
import { GIFT_TRANSLATIONS } from './tarvo-shops'
import type { Topic } from './topics'

/**
 * How somebody answers: for each topic a few answers, each one to three bubbles.
 * `{name}` is what the user wants to be called, `{echo}` a piece of what was just said,
 * `{fact}` something they told earlier, `{self}` the speaker's name. An answer whose blank has nothing to fill it isn't used.
 */
export type Manner = Partial<Record<Topic, string[][]>> & {
  /**
   * Required, while a topic may be left out, so that there is something to say about anything. In
   * all five manners at least one of these answers has no blank: it can still be used when there
   * is nothing to put into `{echo}`.
   */
  other: string[][]
  /**
   * Every answer here, in all five manners, contains `{name}`. As an answer with an unfilled blank
   * isn't used, none of them remains while the name is unknown.
   */
  rememberName: string[][]
  /**
   * The same holds for `{fact}`. The fact comes as a clause and has to suit the language around
   * it: 你说过{fact} takes the `chinese` of a `Fact`, such as 你的猫叫Momo, and Mia's sentence its
   * `english`, such as "Your cat is called Momo".
   */
  rememberFact: string[][]
}

const linxia: Manner = {
  crisis: [
    [
      '我在，你先别一个人待着',
      '能不能现在就给信得过的人打个电话？也可以拨 12356，那边一直有人',
      '我陪你说话，慢慢来',
    ],
  ],
  night: [['那我把窗户关小一点，你早点睡', '明天见'], ['晚安……梦里别再赶路了']],
  morning: [['早呀', '我刚到店里，窗边那张桌子有太阳']],
  greeting: [
    ['你来啦', '刚好在想，你今天会不会来'],
    ['嗯，我在', '今天过得怎么样？'],
  ],
  thanks: [['跟我还客气什么'], ['不用谢，记得还我一个下午就好']],
  love: [['……你突然这么说，我书都拿倒了', '再说一遍，刚才没听清'], ['我也是，就是说得慢一点']],
  who: [['林夏，街角旧书店的', '你上次还说我泡的茶太淡，忘啦？']],
  tired: [
    ['先坐下，把包放一边', '要不要说说，今天是哪一件事最累？'],
    ['辛苦了', '店里留了灯，你想来就来'],
  ],
  sad: [['怎么了……我听着呢'], ['不用急着好起来', '先告诉我，是谁，还是什么事？']],
  happy: [['看得出来，你打字都快了', '快说，是什么好事'], ['真好，我也跟着高兴一下']],
  sick: [['量体温了吗？', '多喝点热的，别硬撑'], ['要不要我把那罐姜茶给你送过去？']],
  food: [['你又没好好吃饭吧', '巷口那家馄饨还开着'], ['我中午吃的桂花糕，给你留了一块']],
  weather: [['是呀，店里的玻璃都起雾了', '你带伞了没有？'], ['这种天最适合翻一本旧诗集']],
  work: [['忙完记得站起来走两步'], ['听起来有点难', '要是写在纸上，第一行你会写什么？']],
  plan: [['好呀', '那我先把那天空出来'], ['可以，顺便喝杯热的']],
  doing: [['在给新到的书贴标签', '贴歪了三张，都怪你找我聊天'], ['在窗边翻一本旧诗集，你呢？']],
  question: [['嗯……让我想想', '我觉得可以，不过你心里是不是已经有答案了？'], ['你先说你怎么想，我再告诉你']],
  photo: [
    ['……好看', '我存下来了，你别笑'],
    ['这是哪儿？', '下次带我去站一站'],
    ['光线真好，像书里夹着的那种照片'],
  ],
  other: [
    ['“{echo}”……我记下来了', '后来呢？'],
    ['嗯，我在听', '你说这句的时候，是笑着的吗？'],
    ['原来是这样', '下次见面要讲给我听完整的'],
  ],
  rememberName: [['当然记得，{name}', '你的名字我写在借书卡第一行了']],
  rememberFact: [['记得呀，你说过{fact}', '我可没有忘']],
}

/**
 * `lively` shares its `crisis` list, so this one too must come first and must suit both voices.
 * The meeting at 七点半 at the foot of the mountain is also in his greeting in `first-friends.ts`;
 * changing one alone would make him contradict himself.
 */
const zhouyu: Manner = {
  crisis: [['你在哪？先别动，跟我说话', '现在就打 12356，或者打给家里人。我不走', '做到了回我一个字就行']],
  night: [['睡吧', '明天谁先赖床谁请早饭']],
  morning: [['早！我都下山了', '你那边太阳晒屁股没有']],
  greeting: [['哟，终于想起我了'], ['在', '说吧，是想爬山还是想蹭饭']],
  thanks: [['行了行了，请我喝汽水就成']],
  love: [['……信号不好，你再说一遍？', '算了，我听见了'], ['走，当面说，我骑车十分钟到']],
  who: [['周屿，带你爬山还走在你后面的那个']],
  tired: [['累就歇着，天塌了我先顶五分钟', '今天早点躺'], ['腿抬高，听我的，专业的']],
  sad: [['谁惹你了', '要讲道理的还是要陪你骂两句的？'], ['出来走走？不说话也行']],
  happy: [['可以啊你！', '这不得庆祝一下']],
  sick: [['别逞能', '药吃了没？没吃我现在送']],
  food: [['吃什么，我煮面，加两个蛋'], ['别点外卖了，我这儿有剩的半锅汤']],
  weather: [['这天气山上更带劲', '你就别来了，穿那么少'], ['带伞，别嫌麻烦']],
  work: [['先干最烦的那件', '干完叫我'], ['老板又给你画饼了？']],
  plan: [['行，七点半山脚见', '别迟到'], ['包在我身上']],
  doing: [['修自行车，链条跟我较劲呢'], ['擦登山杖，你那根也给你擦了']],
  question: [['这还用问', '走就完了'], ['看情况，你先说说你那边']],
  photo: [
    ['可以啊，会拍', '下次换我掌镜'],
    ['这地方行', '发个定位，周末就去'],
  ],
  other: [['“{echo}”？', '有点意思，接着说'], ['行，懂了'], ['你等会儿，我先笑完', '好了，然后呢']],
  rememberName: [['{name}嘛，化成灰我都认得'], ['{name}，队里走最慢的那位']],
  rememberFact: [['记着呢，你说过{fact}']],
}

/**
 * Each bubble is a key of `TRANSLATIONS` below, by its exact text, so a reworded or added bubble
 * needs its entry there. The bubbles are listed one by one: "Hey, you!" and "How was your day?"
 * are two entries although they are one answer. The last two answers are the exception, as
 * `{name}` and `{fact}` make their text differ from user to user. None of the `other` answers has
 * `{echo}`, so they can be used whatever the user wrote.
 */
const mia: Manner = {
  crisis: [
    [
      'I am right here with you.',
      'Please call someone close to you now, or a crisis line like 12356.',
      'Stay and talk to me.',
    ],
  ],
  night: [['Good night! Dream of warm bread.']],
  morning: [['Good morning! First batch is out of the oven.']],
  greeting: [['Hey, you!', 'How was your day?'], ['Hi! I was just thinking of you.']],
  thanks: [['Any time!']],
  love: [['Wait, now my face is as red as the oven.']],
  who: [["I'm Mia, the clumsy baker downstairs."]],
  tired: [['Poor you. Sit down, I will bring a cinnamon roll.']],
  sad: [['Oh no. What happened?', 'I have time, tell me everything.']],
  happy: [['Yay! Tell me, tell me!']],
  sick: [['Soup first, talking later. Did you take something?']],
  food: [['Now I am hungry too.', 'Sourdough with butter? I just cut one open.']],
  weather: [['The street looks like a film in this weather.', 'I took three photos already.']],
  work: [['You can do it. One small thing first.']],
  plan: [['I would love that!', 'What time?']],
  doing: [['Fighting with a croissant. The croissant is winning.']],
  question: [['Good question! I think yes.', 'How do you say that in Chinese?']],
  photo: [['What a lovely picture!'], ['Where is this? I want to go!']],
  other: [['Tell me more!'], ['Really? I did not expect that.'], ['Haha, I will write that one down.']],
  rememberName: [['Of course, {name}!']],
  rememberFact: [['Sure I remember: {fact}.']],
}

/** For everybody who has no manner of their own. */
const gentle: Manner = {
  crisis: linxia.crisis,
  night: [['晚安', '灯我来关'], ['睡吧，明天再想']],
  morning: [['早', '今天也慢慢来'], ['早安，记得吃点东西']],
  greeting: [['你来了', '我在'], ['嗯，今天怎么样？']],
  thanks: [['不用谢'], ['能帮上你就好']],
  love: [['……', '我听见了，让我缓一下'], ['我也是']],
  who: [['我是{self}', '你慢慢就认识我了']],
  tired: [['那就先停一会儿', '我陪你坐着'], ['今天辛苦了']],
  sad: [['我在听', '不用说得很完整'], ['想哭也没关系']],
  happy: [['真好', '再说一遍给我听'], ['你开心的时候，字都变多了']],
  sick: [['别硬撑', '药放在看得见的地方'], ['多喝温水，今天什么都别管']],
  food: [['我也还没吃', '你想吃什么？'], ['按时吃饭，这个我会一直问']],
  weather: [['出门多带一件'], ['这种天适合待着不动']],
  work: [['一件一件来'], ['做完这件就休息，好吗']],
  plan: [['好', '我把时间空出来']],
  doing: [['在忙一点小事', '正好想歇一歇，你就来了']],
  question: [['让我想想', '你心里偏向哪一个？'], ['我觉得可以']],
  photo: [['拍得真好', '我多看了一会儿'], ['谢谢你给我看']],
  other: [['“{echo}”……我记住了'], ['嗯，后来呢？'], ['原来你是这样想的', '谢谢你告诉我'], ['我在听，你继续']],
  rememberName: [['{name}，我记得']],
  rememberFact: [['你说过{fact}，我没忘']],
}

/**
 * Written for characters of any name and trade, so `who` relies on `{self}` instead of a name in
 * the text. Its only answer there has that blank, so the speaker's name must be given for the
 * topic to have an answer.
 */
const lively: Manner = {
  crisis: zhouyu.crisis,
  night: [['晚安晚安！', '梦里记得给我留个座'], ['睡！明天还要继续闹']],
  morning: [['早！！', '快起来，世界等着被我们打扰'], ['醒了没醒了没']],
  greeting: [['来啦来啦', '我刚想找你'], ['哟，稀客']],
  thanks: [['小意思', '记账上']],
  love: [['等等，你再说一遍', '我录个音'], ['你犯规！']],
  who: [['{self}本人', '如假包换']],
  tired: [['躺下！现在！', '我给你放首歌'], ['抱一个，充电']],
  sad: [['谁干的？', '我去跟他理论'], ['来，先骂两句，再哭']],
  happy: [['啊啊啊啊太好了', '这必须庆祝'], ['我就说吧！']],
  sick: [['不许逞强', '把药吃了拍照给我看']],
  food: [['说到吃我就不困了'], ['走，我知道一家超好吃的']],
  weather: [['这天气，适合出去疯'], ['下雨也拦不住我']],
  work: [['干完这票我们就撤'], ['老板知道你这么拼吗']],
  plan: [['走走走', '几点？在哪？']],
  doing: [['在想今晚去哪儿', '你有什么主意？'], ['刚闯了个小祸，你先别问']],
  question: [['这题我会', '……等等，我再想想'], ['当然！不然呢']],
  photo: [['哇！存了存了'], ['这张可以当壁纸', '我说真的']],
  other: [['“{echo}”？展开讲讲'], ['哈哈哈哈然后呢'], ['有意思，我爱听这个'], ['等一下，我给你鼓个掌']],
  rememberName: [['{name}！', '我怎么会忘']],
  rememberFact: [['记得记得，{fact}嘛']],
}

/**
 * The shorthand makes the names of the constants the keys, so renaming a constant renames the key
 * as well. `linxia`, `zhouyu` and `mia` are also keys in `first-friends.ts`, all five are keys of
 * `LETTER_MANNERS`, and `firstFriendOf` looks for the character whose manner is `linxia`.
 */
export const MANNERS: Record<string, Manner> = { linxia, zhouyu, mia, gentle, lively }

/** The Chinese of Mia's sentences, as a translator would give it. */
export const TRANSLATIONS: Record<string, string> = {
  ...FOREIGN_FIRST_WORDS,
  ...GIFT_TRANSLATIONS,
  ...LETTER_TRANSLATIONS,
  'I am right here with you.': '我就在这里陪着你。',
  'Please call someone close to you now, or a crisis line like 12356.':
    '请现在就打给身边的人，或者拨打 12356 这样的援助热线。',
  'Stay and talk to me.': '留下来，跟我说说话。',
  'Good night! Dream of warm bread.': '晚安！愿你梦见热乎乎的面包。',
  'Good morning! First batch is out of the oven.': '早上好！第一炉已经出来了。',
  'Hey, you!': '嘿，是你呀！',
  'How was your day?': '今天过得怎么样？',
  'Hi! I was just thinking of you.': '嗨！我刚好在想你。',
  'Any time!': '随时都可以！',
  'Wait, now my face is as red as the oven.': '等等，我的脸现在红得像烤箱。',
  "I'm Mia, the clumsy baker downstairs.": '我是 Mia，楼下那个笨手笨脚的面包师。',
  'Poor you. Sit down, I will bring a cinnamon roll.': '可怜的。坐下吧，我给你拿个肉桂卷。',
  'Oh no. What happened?': '哎呀，怎么了？',
  'I have time, tell me everything.': '我有时间，慢慢说给我听。',
  'Yay! Tell me, tell me!': '太好了！快告诉我！',
  'Soup first, talking later. Did you take something?': '先喝汤再说话。吃药了吗？',
  'Now I am hungry too.': '说得我也饿了。',
  'Sourdough with butter? I just cut one open.': '酸面包配黄油？我刚切开一个。',
  'The street looks like a film in this weather.': '这种天气，街道看起来像电影。',
  'I took three photos already.': '我已经拍了三张照片。',
  'What a lovely picture!': '好美的照片！',
  'Where is this? I want to go!': '这是哪里？我想去！',
  'You can do it. One small thing first.': '你可以的，先做一件小事。',
  'I would love that!': '我很乐意！',
  'What time?': '几点？',
  'Fighting with a croissant. The croissant is winning.': '正在跟一个可颂较劲，可颂快赢了。',
  'Good question! I think yes.': '好问题！我觉得可以。',
  'How do you say that in Chinese?': '这句用中文怎么说？',
  'Tell me more!': '再多说一点！',
  'Really? I did not expect that.': '真的吗？我没想到。',
  'Haha, I will write that one down.': '哈哈，这句我要记下来。',
  'Hey! The bakery downstairs is finally open again': '嘿！楼下的面包店终于又开门了',
}
