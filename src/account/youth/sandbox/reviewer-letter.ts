/*
 * Holds the letter as plain data; openLetter imports it on demand, so that it is loaded only when
 * somebody opens it.
 */
import { BRAND_CONTACT_EMAIL } from '@/platform/operator-info'
import type { YouthSandboxLetter } from './sandbox-types'

/**
 * The counts in the text, such as the two notes, are typed by hand and must follow the data.
 */
export const OPPO_REVIEWER_LETTER: YouthSandboxLetter = {
  title: '致Oppo应用商店审核员',
  dateLine: '2026年12月22日',
  paragraphs: [
    '你好。这一页说明未成年人模式开启以后，Velmora在这台手机上还剩下什么。',
    '这个模式由监护人开启，开启时要设一个 4 到 6 位的数字密码。之后，聊天、动态、通话和商店都会停下，手机上只显示锁定页面。',
    '关闭它要输入同一个密码。密码由服务器核对，手机里不保存；连续输错，会被要求过一会儿再试。',
    '锁定页面上的“未成年基础功能”，就是你现在看到的这张小桌面。里面有二十四则短故事、一张日课卡片和两封短笺。',
    '这些文字是写好以后随应用一起发布的，不由模型生成。这里没有输入框，每一步都是点选，所以也不会出现别人写的内容。',
    '这张小桌面里没有广告，也没有购买。离开以后，听过哪几则故事不会留下记录。',
    '如果审核时还有疑问，请写信到下面的邮箱。',
  ],
  email: BRAND_CONTACT_EMAIL,
}
