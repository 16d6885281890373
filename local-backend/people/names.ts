const SURNAMES = '林 苏 江 温 许 沈 夏 宋 姜 周 陆 顾 程 谢 叶 秦 白 唐 纪 傅 黎 简 方 孟'.split(' ')

const GIVEN_NAMES = {
  女: '晚 念 以宁 栀 知意 星禾 眠 清 梨 遥 南絮 书瑶 听澜 半夏 初棠 月白 若溪 疏桐 嘉月 云舒'.split(' '),
  男: '川 知行 屿 叙白 砚 遇 深 野 时安 予 景行 慕云 怀瑾 之珩 远舟 既明 北辰 望舒 凛 承宇'.split(' '),
}

const allGivenNames = [...GIVEN_NAMES.女, ...GIVEN_NAMES.男]

/** A name that isn't among the excluded ones; for a gender other than 男 and 女 any will do. */
export function randomName(gender: string, excluded: string[], random = Math.random): string | null {
  const given = gender === '女' || gender === '男' ? GIVEN_NAMES[gender] : allGivenNames
  const names = SURNAMES.flatMap((surname) => given.map((name) => surname + name))
  const free = names.filter((name) => !excluded.includes(name))
  return free[Math.floor(random() * free.length)] ?? null
}
