import { qrCode } from './qr-code.js'

// Stands for WeChat's cashier while developing: it takes no money and asks no server.
const query = new URLSearchParams(location.search)
const orderNo = query.get('orderNo') || `MOCKWH5${Date.now()}`
const amount = Number(query.get('amount') || 0)
const returnUrl = query.get('returnUrl') || ''
const WIDTH = 220

const show = (id, text) => (document.getElementById(id).textContent = text)
show('product', query.get('product') || '小电池充值')
show('amount', amount > 0 ? `¥ ${(amount / 100).toFixed(2)}` : '¥ --')
show('order', orderNo)
try {
  document.getElementById('code').replaceChildren(drawCode())
} catch {
  show('code', `Mock 二维码\n${orderNo.slice(-8)}`)
}

function drawCode() {
  const cells = qrCode(JSON.stringify({ mock: true, channel: 'WECHAT_H5', orderNo, amount }))
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = WIDTH
  const area = canvas.getContext('2d')
  const scale = WIDTH / (cells.length + 2)
  area.fillStyle = '#fff'
  area.fillRect(0, 0, WIDTH, WIDTH)
  area.fillStyle = '#000'
  // Whole pixels, so that no seams show between the cells.
  const edge = (cell) => Math.round((cell + 1) * scale)
  cells.forEach((row, y) =>
    row.forEach((isBlack, x) => {
      if (isBlack) area.fillRect(edge(x), edge(y), edge(x + 1) - edge(x), edge(y + 1) - edge(y))
    }),
  )
  return canvas
}

document.getElementById('back').onclick = () => {
  if (returnUrl) location.assign(returnAddress())
  else if (history.length > 1) history.back()
  else location.assign('/app/')
}

/** Only back to this site: another address could run as a script of it, or pass for it. */
function returnAddress() {
  if (!URL.canParse(returnUrl, location.origin)) return '/app/'
  const address = new URL(returnUrl, location.origin)
  if (address.origin !== location.origin) return '/app/'
  address.searchParams.set('batteryPayReturn', '0')
  address.searchParams.set('orderNo', orderNo)
  return address
}
