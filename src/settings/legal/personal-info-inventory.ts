/**
 * Lists what personal information is collected, why, on what occasion and whether it is required.
 * The entries are constant and refer to nothing outside, apart from one shared label for core
 * functions.
 */
export interface PersonalInfoInventoryEntry {
  sectionTitle: string
  purpose: string
  scenario: string
  infoTypes: string
  required: string
}

/**
 * Shared by registration, account profile and chat content, so a change of wording reaches all
 * three. Device logs are required too, but for security, and carry a label of their own.
 */
const CORE = '必要（核心功能）'

/**
 * The numerals are typed into the titles, so an entry put in between means renumbering those after
 * it by hand. The push entry names the same channels as SDK_INVENTORY, and the advertising entry
 * makes the same statements about chat content and tracking as the one there; a change to one list
 * should be carried over to the other.
 */
export const PERSONAL_INFO_INVENTORY: readonly PersonalInfoInventoryEntry[] = [
  {
    sectionTitle: '一、账号注册与登录',
    purpose: '注册账号、验证登录并保障账号安全',
    scenario: '使用手机号、邮箱或 Apple 登录，以及设置密码时',
    infoTypes: '手机号、邮箱地址、用户名、登录验证码、密码（加密存储）、Apple 用户标识',
    required: CORE,
  },
  {
    sectionTitle: '二、账号资料',
    purpose: '展示和管理账号',
    scenario: '查看或修改账号资料时',
    infoTypes: '昵称、账号展示信息',
    required: CORE,
  },
  {
    sectionTitle: '三、实名认证',
    purpose: '为未成年人保护和付费服务核验身份',
    scenario: '你主动提交实名认证时',
    infoTypes: '姓名、中国大陆居民身份证号码；由第三方核验服务处理，不在设备上明文保存',
    required: '可选（使用需实名的功能时必要）',
  },
  {
    sectionTitle: '四、内容与互动',
    purpose: '提供聊天、朋友圈、见面和 AI 回复',
    scenario: '你输入、发送或保存内容，以及角色回复你时',
    infoTypes: '你输入或保存的文字、图片、语音和动作，以及生成回复所需的对话上下文',
    required: CORE,
  },
  {
    sectionTitle: '五、交易与虚拟权益',
    purpose: '完成小电池的购买、发放、订单查询和售后',
    scenario: '购买小电池（包括 Apple 应用内购买）或查询订单时',
    infoTypes: '订单号、商品、支付状态和发放状态；支付凭证由支付渠道保管',
    required: '可选（使用付费功能时必要）',
  },
  {
    sectionTitle: '六、紧急联系人',
    purpose: '在极端困难的情况下联系你指定的真实联系人',
    scenario: '你主动填写紧急联系人时',
    infoTypes: '联系人的姓名和联系方式（加密存储）',
    required: '可选',
  },
  {
    sectionTitle: '七、未成年人模式',
    purpose: '以监护人密码锁定应用，保护未成年人',
    scenario: '开启、关闭未成年人模式时',
    infoTypes: '模式状态、密码校验数据（哈希存储，不保存明文）',
    required: '可选',
  },
  {
    sectionTitle: '八、设备与日志',
    purpose: '保障服务稳定、排查故障、识别滥用行为',
    scenario: '使用应用时自动收集',
    infoTypes: '设备型号、系统版本、应用版本、网络状态、推送标识和必要的日志',
    required: '必要（安全保障）',
  },
  {
    sectionTitle: '九、通知推送',
    purpose: '向你推送消息',
    scenario: '你允许通知之后',
    infoTypes: '设备所用渠道的推送标识（Android 为 FCM、vivo、小米、OPPO、荣耀或华为推送，iOS 为 APNs）',
    required: '可选（关闭通知后不再用于推送）',
  },
  {
    sectionTitle: '十、客户服务与举报',
    purpose: '处理你的咨询、反馈、投诉和举报',
    scenario: '你提交反馈或举报时',
    infoTypes: '你提交的文字、截图和图片，处理记录，账号标识',
    required: '可选',
  },
  {
    sectionTitle: '十一、广告',
    purpose: '提供广告并衡量其效果',
    scenario: '你观看广告时',
    infoTypes: '设备标识、广告互动结果；聊天内容不会提供给广告服务',
    required: '可选（拒绝追踪授权不影响观看广告）',
  },
]
