import { controlsSection } from './markup/controls-section'
import { dialogs } from './markup/dialogs'
import { stageSection } from './markup/stage-section'

/** The composer's whole screen as one document, everything in it as it is at first. */
export const pageText = (...styles: string[]): string => `<!doctype html>
<html lang="zh-CN">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no, viewport-fit=cover" />
    <meta name="theme-color" content="#FFE9A8" />
    <link rel="icon" href="data:," />
    <title>双人姿势模拟器</title>
    <style>${styles.join('\n')}</style>
  </head>
  <body>
    <div id="boot-splash" class="boot-splash" role="status" aria-live="polite" aria-busy="true">
      <div class="boot-mark"></div>
      <div class="boot-title">合照</div>
    </div>
    <div class="app-shell">${stageSection}${controlsSection}${dialogs}</div>
  </body>
</html>`
