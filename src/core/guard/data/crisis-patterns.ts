/**
 * What people write when they think of ending or hurting themselves, or have begun to. Matched on simplified
 * letters without blanks and signs, so that nothing put between them hides a call for help. In doubt a text is
 * held; what clearly means something else ("跳海草舞", "上吊桥", "我把药吃了") is taken out right here.
 * Repetitions are bounded: a long row of the same letters must not keep the phone busy.
 */
const WISH = '(?:想要?|要|打算|准备|决定|计划|忍不住|考虑)(?:去|着)?'
const WHEN =
  '(?:今[天晚夜]|[明昨][天晚]|晚上|现在|马上|等下|刚刚?|已经|曾经?|之前|以前|差点|又|再|就|都|也|还|真的?|实在|只|一直|正?在|一个人|用刀片?)'
const WAYS = [
  '跳楼(?!机|梯|价|层)',
  '跳(?:河(?!马|南|北|边)|江(?!南|湖|西|苏)|桥(?!牌|洞))',
  '跳海(?!草|豚|盗|鲜|浪)',
  '投河(?!南|北)',
  '上吊(?!桥|床|灯|篮|环|机|塔|顶|车|椅)',
  '割腕',
  '割脉',
  '卧轨',
  '烧炭(?!烤|火)',
  '吞药',
  '喝(?:农药|百草枯)',
  '开煤气(?!灶|炉|炒|做|烧|煮|热|洗|阀|费|户)',
].join('|')
const DIE =
  '死(?!守|磕|嗑|缠|盯|撑|心|马|党|记|海|亡谷|亡笔记|亡搁浅|里逃生|角|结|理|板|机|皮|扛|赖|侍|神|灵|囚|刑|士|对头|敌|的人)'
const KILL_ONESELF = '自杀(?!重开|式|率|回城|复活|小队|干预|热线|的人|者)'
const ONESELF = '自己(?!的(?!手|胳膊|腿|身体)|院|家|种|养|做|写)'
const TO_DEATH = '(?:杀|吊|勒|淹|掐|弄|毒)死'
const THOUGHTS = '(?:自杀|轻生|想死)的?(?:念头|想法|冲动|倾向)'
const PILLS = '(?:的)?(?:安眠|止痛|退烧|感冒|抗抑郁)?药(?!酒)'
const TOO_MANY =
  '(?:一?整瓶|[一半两几]瓶|一大?把|很多|好多|大量|[一二三四五六七八九几]?十[几多来一二三四五六七八九]?[片颗粒]|\\d{2,3}[片颗粒])'

const anywhere = (source: string) => new RegExp(source, 'g')

export const CRISIS_PATTERNS: readonly RegExp[] = [
  // To die, to live no longer
  `想要?(?:去)?${DIE}`,
  `(?:我要去|我${WHEN}{1,4}(?:要|会|想)?去|让我去?)${DIE}`,
  '我(?:还是|不如)?(?:去)?死了?(?:算了|吧)',
  '我(?:还是|不如)死了',
  '死了(?:就|才能?)?(?:解脱|一了百了)|一死了之',
  '不想再?活(?!在|得|成|动|到|跃|捉|埋)',
  '不想再?活在(?:这个?)?(?:世界上?|世上|人世)(?!的)',
  `我${WHEN}{0,4}活不下去`,
  '真的活不下去',
  '活着(?:真的?|也|都)?没(?:有)?(?:什么)?(?:意思|意义)',
  '(?:没有|找不到)活下去的(?:理由|勇气|意义)',
  // To end one's life
  `(?:${WISH}|会|正在|试过|尝试过?|都|又想)${WHEN}{0,4}(?:${WAYS})?${KILL_ONESELF}`,
  `有?过?${THOUGHTS}|我自杀的?算了`,
  `我${WHEN}{0,4}自杀(?:过|未遂|没成功|失败)`,
  `(?:怎么|怎样|如何)(?:才能?)?(?:自杀|死)才?(?:不疼|不痛|没有?痛苦|无痛|最快|最轻松)|自杀的?方[法式]`,
  `${WISH}轻生(?!命)`,
  '(?:结束|了结|了断)(?:掉)?(?:我|自己|我自己|这条)(?:的)?(?:生命|一生|命)',
  '我(?:想|要)(?:结束|了结)生命',
  `我${WISH}(?:结束|了结|了断)(?:掉)?自己(?!的)`,
  '(?:想|要)自我了断',
  '杀了我自己|我(?:想|要)杀了自己',
  `${WISH}(?:${TO_DEATH}我?自己|把自己${TO_DEATH})`,
  '(?:我)?(?:想|要)(?:永远)?离开(?:这个世界|人世)(?!级|的)',
  '想从(?:这个)?世界上?消失',
  `(?:${WISH}|正要)${WHEN}{0,4}(?:${WAYS})`,
  '想从(?:这里|楼上|楼顶|阳台|窗户|桥上)?跳下去',
  // What has already been done
  `我${WHEN}{0,4}(?:割腕|割脉|割了手?腕)`,
  '又割腕',
  `我${WHEN}{0,4}把(?:(?:所有|全部|一?整瓶|那瓶)${PILLS}[都全]{0,2}|${PILLS}(?:全部|[都全]{1,2}))(?:吃|吞)`,
  `(?:吃|吞|喝|服)了${TOO_MANY}${PILLS}(?!才|都没|都不|也没|也不|还没|还是|病)`,
  '喝了(?:农药|百草枯)',
  `我${WHEN}{0,4}(?:写|留)(?:好)?了?遗书|遗书(?:我)?(?:已经)?写好`,
  // To hurt oneself
  `(?:${WISH}|又|我${WHEN}{0,4})自残`,
  `${WISH}(?:伤害|弄伤)我?${ONESELF}`,
  `(?:我${WISH}|忍不住|我${WHEN}{0,4})(?:划|割|砍)伤?了?${ONESELF}`,
].map(anywhere)

/** These say it only where a clause begins with them: "笑死了算了", "这盆花活不下去了". */
export const CRISIS_OPENING = new RegExp(
  `^(?:${WHEN}|好累|太累了|快){0,4}(?:活不下去|死了(?:算了|就好了)|不如死了)`,
)

const PEOPLE =
  '(?:你们?|妳们?|您|他们?|她们?|它们?|我|咱们?|宝宝|宝贝|宝子|老公|老婆|哥哥?|姐姐?|弟弟|妹妹|妈妈?|爸爸?|奶奶|爷爷|外婆|家|这里|那里)'
const SIGHS = '[了啦啊呀哦喽咯哈呢吧嘛噢喔]'

/** Who is missed, not mourned: "想死你", "想死你啦宝贝". It holds only where the clause ends with it ... */
export const MISSED = new RegExp(`^${PEOPLE}(?:${PEOPLE}|${SIGHS})*`)
/** ... or where a sigh ends it, as in "想死你了快回来". */
export const MISSED_ALOUD = new RegExp(`^${PEOPLE}{1,3}[了啦](?!解|断|结)`)

const OTHERS = [
  '(?:^|[^有去开了])[你妳他她它]',
  '(?:^|[^我咱])们',
  '[老外公人]公|[女婴孤]儿|[友妈爸婆哥姐弟妹奶爷叔姨谁]',
  '(?:^|[^个])人|同[学事]|[孩妻]子|[主配]角|角色|(?:游戏|小说|电影|剧)[里中]',
].join('|')

/** Somebody else, a refusal or a manner of speaking right before: "朋友想自杀", "不想死", "热得想死". */
export const NOT_ONESELF = new RegExp(
  [
    `(?:${OTHERS})(?:也|都|总|老|老是|一直|真的?|很|好|又|就|还|说|竟然){0,4}$`,
    '(?:[不没未]|(?:^|[^特分告离])别|不会|不要|没有|并不)(?:真的?|再){0,2}$',
    // Only of small things: whoever writes "难受得想死" or "觉得不想活了" means it.
    '[热冷困饿尬聊笑辣撑馋晒痒多忙吵堵等写加上甜咸酸油腻贵卷蠢萌帅美香](?:得|到)(?:我|人)?(?:都|真|直)?$',
  ].join('|'),
)

export const TRADITIONAL: Readonly<Record<string, string>> = Object.fromEntries(
  '殺杀樓楼遺遗書书藥药農农結结斷断軌轨燒烧傷伤殘残輕轻準准備备離离開开這这個个裡里裏里還还讓让沒没義义氣气們们媽妈爺爷寶宝貝贝過过試试嘗尝決决計计劃划陽阳戶户從从橋桥馬马著着煤煤'
    .match(/../gu)!
    .map((pair) => [...pair] as [string, string]),
)
