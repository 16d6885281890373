/**
 * Plain pornography and offers of paid sex. Left out on purpose: names of body parts, of illnesses and of
 * crimes, because whoever asks for help or tells what happened to them needs these words.
 */
export const EXPLICIT_CONTENT = `
做爱.做愛.作愛.zuoai.口交.koujiao.肛交.群交.乳交.足交.内射.內射.颜射.顏射.潮吹.爆菊.肏.操逼.caobi.
鸡巴.雞巴.jiba.骚逼.騷逼.saobi.文爱.文愛.磕炮.约炮.約炮.yuepao.同城约p.炮友.paoyou.
裸聊.luoliao.果聊.guoliao.招嫖.提供性服务.提供性服務.包夜服务.包夜服務.上门特殊服务.外围女.外圍女.
援交妹.楼凤.樓鳳.黄片资源.黃片資源.毛片资源.色情网站.色情網站.色情直播.成人影片下载.无码片.無碼片.
换妻俱乐部.换妻群.
porno.pornhub.xvideos.porn video.porn site.blowjob.handjob.footjob.cumshot.creampie.gangbang.deepthroat.
bukkake.camgirl.send nudes.suck my dick
`
