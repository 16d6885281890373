import { html } from 'hono/html'

/** WeChat's own page, as a browser sees it. */
export const cashierPage = (order: { title: string; price: string }, notice = '') =>
  html`<!doctype html>
    <html lang="zh-CN">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <meta name="color-scheme" content="light dark" />
        <title>微信支付</title>
        <style>
          body {
            max-width: 360px;
            margin: 15vh auto 0;
            padding: 0 20px;
            font: 17px/1.6 system-ui;
            text-align: center;
          }
          strong {
            display: block;
            margin: 8px 0 32px;
            font-size: 40px;
          }
          button {
            width: 100%;
            min-height: 52px;
            border: 0;
            border-radius: 14px;
            background: #07883f;
            color: #fff;
            font: inherit;
          }
          a {
            display: block;
            padding: 16px;
            color: inherit;
          }
        </style>
      </head>
      <body>
        <h1>微信支付</h1>
        <p>向 Velmora 支付：${order.title}</p>
        <strong>${order.price}</strong>
        ${notice ? html`<p role="status">${notice}</p>` : html`<form method="post"><button>立即支付</button></form>`}
        <a href="/app/">返回商户</a>
      </body>
    </html>`
