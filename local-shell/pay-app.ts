import { askOwner } from './owner-question'
import { postTo } from './post'

/** What is wrong with a pay app, as the phone's owner has chosen on `/local/door`; '' when it works. */
export const payAppState = (app: 'wechat' | 'alipay'): string =>
  localStorage.getItem(`local-phone.${app}`) ?? ''

/** Another app, in front of this one, shows the order and takes the money. Resolves with whether it was paid. */
export async function payInApp(app: string, reference: string): Promise<boolean> {
  const { title, price } = await postTo('/local/cashier/order', { reference })
  const question = `${app}：向 Velmora 支付 ${String(price)}（${String(title)}）`
  const isPaid = await askOwner({ label: app, question, yes: '支付', no: '取消' })
  if (isPaid) await postTo('/local/cashier/pay', { reference })
  return isPaid
}
