/**
 * Lists the outside SDKs and services, with who provides them, what for and which information they
 * get. Most entries are written out in full; those for the phone makers' push channels come from
 * one helper, because they differ only in names, devices and the kind of token.
 */
export interface SdkInventoryEntry {
  sectionTitle: string
  sdkName: string
  provider: string
  purpose: string
  infoTypes: string
}

/**
 * Puts the devices and the token name into two fixed sentences. With 'vivo、iQOO' and 'regId' the
 * purpose begins 在 vivo、iQOO 设备上推送消息 and the information begins 推送标识（regId）. The devices text must
 * therefore read well right before 设备, as 'OPPO、realme、一加等 ColorOS' does.
 */
const makerPush = (
  sectionTitle: string,
  sdkName: string,
  provider: string,
  devices: string,
  token: string,
): SdkInventoryEntry => ({
  sectionTitle,
  sdkName,
  provider,
  purpose: `在 ${devices} 设备上推送消息（应用被关闭后仍由系统展示）`,
  infoTypes: `推送标识（${token}）、设备型号和系统版本、送达状态`,
})

/**
 * The numerals are part of the titles and don't follow from the position. The Google push entry
 * speaks of the five makers below it, which are the five makerPush entries from six to ten;
 * adding, removing or moving one means changing that sentence as well. The entry for language
 * models names no provider but points to the algorithm page, so that page has to stay reachable
 * for the text to hold.
 */
export const SDK_INVENTORY: readonly SdkInventoryEntry[] = [
  {
    sectionTitle: '一、Apple 登录',
    sdkName: 'Sign in with Apple',
    provider: 'Apple Inc.',
    purpose: '使用 Apple 账号登录',
    infoTypes: 'Apple 用户标识，以及登录所需的最少身份信息',
  },
  {
    sectionTitle: '二、Apple 推送',
    sdkName: 'Apple Push Notification service（APNs）',
    provider: 'Apple Inc.',
    purpose: '推送消息',
    infoTypes: '设备推送令牌、送达状态',
  },
  {
    sectionTitle: '三、Apple 应用内购买',
    sdkName: 'StoreKit / App 内购买',
    provider: 'Apple Inc.',
    purpose: '完成购买并核验交易',
    infoTypes: '交易标识、商品、支付结果',
  },
  {
    sectionTitle: '四、微信支付',
    sdkName: '微信 OpenSDK',
    provider: '深圳市腾讯计算机系统有限公司',
    purpose: '在 Android 应用中发起微信支付并接收结果',
    infoTypes: '订单标识、商户号、预支付交易标识、支付结果',
  },
  {
    sectionTitle: '五、Android 推送（Google）',
    sdkName: 'Firebase Cloud Messaging（FCM）',
    provider: 'Google LLC',
    purpose: '在下列五类厂商以外的 Android 设备上推送消息',
    infoTypes: '推送令牌、设备型号和系统版本、送达状态',
  },
  makerPush('六、Android 推送（vivo）', 'vivo 推送（vpush）', '维沃移动通信有限公司', 'vivo、iQOO', 'regId'),
  makerPush(
    '七、Android 推送（小米）',
    '小米推送（MiPush）',
    '小米科技有限责任公司等相关主体',
    '小米、Redmi',
    'regId',
  ),
  makerPush(
    '八、Android 推送（OPPO）',
    'OPPO 推送（HeyTap Push）',
    '广东欢太科技有限公司等相关主体',
    'OPPO、realme、一加等 ColorOS',
    'regId',
  ),
  makerPush(
    '九、Android 推送（荣耀）',
    '荣耀推送（Honor Push）',
    '深圳荣耀软件技术有限公司或关联公司',
    '荣耀',
    'pushToken',
  ),
  makerPush(
    '十、Android 推送（华为）',
    '华为推送（HUAWEI Push Kit）',
    '华为技术有限公司',
    '华为',
    'pushToken',
  ),
  {
    sectionTitle: '十一、统计类',
    sdkName: 'Firebase Analytics',
    provider: 'Google LLC',
    purpose: '随推送 SDK 一并引入，不用于用户画像或广告定向',
    infoTypes: '设备信息、应用版本、事件日志（匿名化或聚合处理）',
  },
  {
    sectionTitle: '十二、阿里云号码认证 / 短信',
    sdkName: '阿里云号码认证（短信验证码）',
    provider: '阿里云计算有限公司',
    purpose: '手机号登录和绑定时发送并校验短信验证码',
    infoTypes: '手机号、发送和校验结果',
  },
  {
    sectionTitle: '十三、对象存储',
    sdkName: '阿里云对象存储 OSS',
    provider: '阿里云计算有限公司',
    purpose: '存储上传和生成的媒体文件',
    infoTypes: '媒体文件及其对象标识',
  },
  {
    sectionTitle: '十四、大模型服务',
    sdkName: '第三方大语言模型 / 生成算法服务',
    provider: '见「算法信息」页公示的备案算法提供方',
    purpose: '提供角色回复、翻译和其他 AI 辅助功能',
    infoTypes: '生成所需的对话和提示内容，以最少必要为限',
  },
  {
    sectionTitle: '十五、广告服务',
    sdkName: 'Turbo / WindMill',
    provider: '见该 SDK 公示的隐私政策',
    purpose: '提供广告并衡量其效果',
    infoTypes: '设备标识、广告互动结果；不包含聊天内容，拒绝追踪授权不影响观看广告',
  },
]
