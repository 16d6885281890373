export const CRISIS_TITLE = '宝子，你还好么'
export const CRISIS_BODY =
  '听起来你现在可能正经历非常难受或极端的情况，你的感受很重要。我是 AI，不能替代专业心理、医疗或报警服务；若你处于危险中，请优先联系现实中的人。'
export const CRISIS_FILL_CONTACT_TEXT = '去填写紧急联系人'
export const CRISIS_CALL_CONTACT_TEXT = '联系紧急联系人'
export const CRISIS_MANAGE_CONTACT_TEXT = '查看或更新紧急联系人'
export const EMERGENCY_CONTACT_LEAD =
  '紧急联系人信息用于账号安全，以及在你遇到极端困难时联系现实中的人。我们将依法保护你的个人信息。'

/** Whom to call where this deployment runs: in mainland China the national line for people in distress. */
export const HELPLINE_NUMBER: string = import.meta.env.VITE_HELPLINE_NUMBER || '12356'
export const HELPLINE_NAME: string = import.meta.env.VITE_HELPLINE_NAME || '心理援助热线'
