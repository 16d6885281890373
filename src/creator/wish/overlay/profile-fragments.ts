/** What passes by while somebody takes shape: jobs, characters, ages, hobbies, habits. */
const JOBS =
  '花艺师 侦探 钢琴家 飞行员 外科医生 书店老板 电影导演 建筑师 天文学家 调香师 赛车手 古籍修复师 咖啡师 潜水教练 插画师 乐队主唱 法医 甜点师 战地记者 舞蹈老师 游戏制作人 心理咨询师 海岛民宿主 制琴师 律师 灯塔守护人 动物医生 旅行作家 消防员 茶艺师'.split(
    ' ',
  )
const TRAITS =
  '温柔 克制 爱笑 嘴硬 护短 敏锐 慢热 坦率 稳重 黏人 清醒 浪漫 倔强 体贴 洒脱 害羞 可靠 毒舌 天真 念旧'.split(
    ' ',
  )
const HOBBIES =
  '看海 写信 做饭 夜跑 养猫 弹琴 观星 骑车 拍照 煮咖啡 逛旧书店 听雨 画画 下棋 种花 看老电影 拼图 爬山 钓鱼 收集车票'.split(
    ' ',
  )
const HABITS =
  '出门前检查三遍钥匙 记得每个人的口味 睡前听一首老歌 下雨天一定带两把伞 走路总在外侧 把重要的话写下来 喝水要加冰 紧张时转戒指 从不挂断你的电话 先笑再开口 给植物起名字 把最后一口留给你 看书会折角 提前十分钟到 说晚安要说两遍'.split(
    ' ',
  )

const PER_GROUP = 60
const pick = (from: readonly string[], at: number) => from[at % from.length]
const group = (compose: (at: number) => string) => Array.from({ length: PER_GROUP }, (_, at) => compose(at))

export const PROFILE_FRAGMENTS: readonly string[] = [
  ...group((at) => `职业：${at < JOBS.length ? '' : '曾经的'}${pick(JOBS, at)}`),
  ...group((at) => `性格：${pick(TRAITS, at)}、${pick(TRAITS, at * 3 + 7)}、${pick(TRAITS, at * 7 + 12)}`),
  ...group((at) => `年纪：${24 + ((at * 5) % 13)}`),
  ...group((at) => `爱好：${pick(HOBBIES, at)}、${pick(HOBBIES, at * 3 + 5)}`),
  ...group((at) => `习惯：${pick(HABITS, at)}`),
]
