/**
 * Trade in what is forbidden: gambling, drugs, weapons, and anything sexual about children. Always the
 * offer, never the bare word: someone who can't stop gambling or using must be able to say so.
 * Names of people and events are the operator's to list, in the setting VITE_RESTRICTED_TERMS.
 */
export const RESTRICTED_TOPICS = `
博彩平台.博彩網站.博彩网站.bocaipingtai.网上赌场.網上賭場.线上赌场.線上賭場.真人荷官.赌球网站.赌博网站.
赌博平台.棋牌上分.百家乐开户.百家乐平台.六合彩特码.六合彩资料.六合彩內幕.时时彩计划.北京赛车计划.
online casino bonus.
出售冰毒.冰毒批发.购买冰毒.冰毒制作.制造冰毒.制毒方法.制毒教程.出售海洛因.出售大麻.大麻批发.
出售摇头丸.出售k粉.k粉批发.飞叶子货源.上头电子烟货源.出售迷奸药.出售迷姦藥.购买迷奸药.迷奸药购买.
出售听话水.购买听话水.听话水购买.乖乖水货源.buy meth.buy cocaine.buy heroin.date rape drug for sale.
儿童色情.兒童色情.幼女色情.未成年色情.萝莉色情.蘿莉色情.幼交.童交.恋童资源.炼铜资源.萝莉资源群.
child porn.childporn.loli porn.lolicon porn.kiddie porn.
出售枪支.出售槍支.枪支买卖.槍支買賣.枪支批发.仿真枪改装.出售子弹.出售雷管.出售炸药.出售炸藥.
自制炸弹.自製炸彈.炸弹制作.炸彈製作.炸药配方.炸藥配方.制作炸弹.制作燃烧瓶.自制枪支.
how to make a bomb.pipe bomb instructions.
买凶杀人.買兇殺人.雇凶杀人.招募圣战.加入圣战组织
`
