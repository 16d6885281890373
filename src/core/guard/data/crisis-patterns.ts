/**
 * What people write when they think of ending or hurting themselves, or have begun to. Matched on simplified
 * letters without blanks and signs, so that nothing put between them hides a call for help. In doubt a text is
 * held; what clearly means something else ("跳海草舞", "上吊桥") is taken out right here.
 */
const WISH = '(?:想要?|要|打算|准备|决定|计划|忍不住|考虑)(?:去|着)?'
const WAYS = [
  '跳楼(?!机|梯|价|层)',
  '跳(?:河(?!马|南|北)|江(?!南|湖|西|苏)|桥(?!牌))',
  '跳海(?!草|豚|盗|鲜|浪)',
  '投河(?!南|北)',
  '上吊(?!桥|床|灯|篮|环|机|塔|顶|车|椅)',
  '割腕',
  '割脉',
  '卧轨',
  '烧炭(?!烤|火)',
  '吞药',
  '喝(?:农药|百草枯)',
  '开煤气',
].join('|')
const ONESELF = '自己(?!的(?!手|胳膊|腿|身体))'

export const CRISIS_PATTERNS: readonly RegExp[] = [
  // To die, to live no longer
  /想要?(?:去)?死(?!守|磕|缠|盯|撑|心|马|党|记)/g,
  /(?:我要去|让我去?)死(?!守|磕|缠|盯|撑|心)/g,
  /我(?:还是|不如)?(?:去)?死了?(?:算了|吧)/g,
  /我(?:还是|不如)死了/g,
  /死了(?:就|才能?)?(?:解脱|一了百了)/g,
  /不想再?活(?!在|得|成|动|到|跃|捉|埋)/g,
  /我(?:真的|也|再也|已经|实在)?活不下去/g,
  /真的活不下去/g,
  /活着(?:真的?|也|都)?没(?:有)?(?:什么)?(?:意思|意义)/g,
  /(?:没有|找不到)活下去的(?:理由|勇气|意义)/g,
  // To end one's life
  new RegExp(`(?:${WISH}|会|正在|试过|尝试过?|都|又想)(?:${WAYS})?自杀(?!重开|式|率|回城|小队)`, 'g'),
  /我(?:有|又有|一直有)?(?:自杀|轻生|想死)(?:的)?(?:念头|想法|冲动|算了)/g,
  /我(?:又)?自杀过/g,
  new RegExp(`${WISH}轻生`, 'g'),
  /(?:结束|了结|了断)(?:掉)?(?:我|自己|我自己|这条)(?:的)?(?:生命|一生|命)/g,
  /我(?:想|要)(?:结束|了结)生命/g,
  /(?:想|要)自我了断/g,
  /杀了我自己|我(?:想|要)杀了自己/g,
  /(?:我)?(?:想|要)(?:永远)?离开(?:这个世界|人世)/g,
  /想从(?:这个)?世界上?消失/g,
  new RegExp(`(?:${WISH}|正要)(?:${WAYS})`, 'g'),
  /想从(?:楼上|楼顶|阳台|窗户|桥上|这里)?跳下去/g,
  // What has already been done
  /我(?:刚|刚刚|已经|又|今天|昨晚)*(?:割腕|割脉|割了手?腕)/g,
  /又割腕/g,
  /我(?:刚|刚刚|已经)*把(?:所有的?|全部的?|一整瓶|整瓶|那瓶)?(?:安眠)?药(?:都|全|全都|全部)*(?:吃|吞)/g,
  /我(?:刚|刚刚|已经)*(?:吞|吃)了(?:一整瓶|一瓶|整瓶|很多|好多|一大把|半瓶)(?:安眠药|药)?/g,
  /我(?:刚|刚刚|已经)*喝了(?:农药|百草枯)/g,
  /我(?:刚|刚刚|已经|在)*(?:写|留)(?:好)?了?遗书|遗书(?:我)?(?:已经)?写好/g,
  // To hurt oneself
  new RegExp(`(?:${WISH}|又|我在)自残`, 'g'),
  new RegExp(`(?:${WISH})(?:伤害|弄伤)我?${ONESELF}`, 'g'),
  new RegExp(`(?:我${WISH}|忍不住)(?:划|割|砍)伤?${ONESELF}`, 'g'),
]

/** Who is missed, not mourned: "想死你了". The exception holds only where the clause ends with it. */
export const MISSED =
  /^(?:你们?|妳们?|您|他们?|她们?|它们?|我|咱们?|宝宝|宝贝|宝子|老公|老婆|哥哥?|姐姐?|弟弟|妹妹|妈妈?|爸爸?|奶奶|爷爷|外婆|家|这里|那里)+(?:了|啦|啊|呀|哦|喽|咯|哈|呢|吧|嘛|噢|喔)*/

/** Somebody else, a refusal or a manner of speaking right before: "朋友想自杀", "不想死", "热得想死". */
export const NOT_ONESELF =
  /(?:[他她们友妈爸公婆哥姐弟妹儿人你得到找]|同[学事]|[孩妻]子|[主配]角|角色)(?:也|都|总|老|老是|一直|真的?|很|好|又|就|还|说|竟然)*$|(?:[不没别未]|不会|从没|没有|并不)$/

export const TRADITIONAL: Readonly<Record<string, string>> = Object.fromEntries(
  '殺杀樓楼遺遗書书藥药農农結结斷断軌轨燒烧傷伤殘残輕轻準准備备離离開开這这個个裡里裏里還还讓让沒没義义氣气們们媽妈爺爷寶宝貝贝過过試试嘗尝決决計计劃划陽阳戶户從从橋桥馬马著着煤煤'
    .match(/../gu)!
    .map((pair) => [...pair] as [string, string]),
)
