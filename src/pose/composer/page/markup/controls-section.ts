/*
 * Builds the controls section of the page as one string, put together once when the module loads.
 * Small helpers write the repeated buttons, and the larger blocks are joined at the end. Ids and
 * `data-` values are the contract with the code that binds the controls, so a renamed one has to
 * change there too. Sheets and option groups are empty here and get their content after the page
 * is in place.
 */
import { personCards } from './person-cards'

/**
 * Starts switched on, in step with the mount code, which turns both kinds of label on at first.
 */
const labelToggle = (id: string, label: string, text: string, micro: string) =>
  `<button type="button" id="${id}" class="tag-toggle" role="switch" aria-checked="true" aria-label="${label}"><span class="tag-toggle-text" data-micro="${micro}">${text}</span><span class="switch-track"><span class="switch-thumb"></span></span></button>`

/**
 * One name gives both ends of the link: `camera` yields the id `camera-button` and
 * `aria-controls="camera-panel"`. A panel with that id therefore has to exist in `panels`, and it
 * starts hidden to match `aria-expanded="false"`.
 */
const panelButton = (name: string, text: string, label: string) =>
  `<button type="button" id="${name}-button" class="edit-button" aria-label="${label}" aria-expanded="false" aria-controls="${name}-panel">${text}</button>`

/**
 * The reset button is disabled at first, so taps on it have no effect until code enables it.
 */
const actionRow = `
<div class="action-row">
  <button type="button" id="edit-button" class="edit-button" aria-label="编辑人物和姿势">编辑</button>
  <button type="button" id="reset-button" class="edit-button" aria-label="恢复中立站姿" disabled>重置</button>
  ${panelButton('camera', '镜头', '调整镜头')}
  ${panelButton('action', '动作', '选择动作预设')}
  ${panelButton('prop', '手持物', '设置手持物')}
  <button type="button" id="export-button" class="export-button">导出 1080 × 1920</button>
</div>`

const jointTray = `
<div id="joint-tray" class="joint-tray" role="group" aria-label="关节编辑说明" hidden>
  <div class="joint-tray-header">
    <span class="joint-tray-title">关节编辑</span><span class="joint-tray-status">白点可拖 · 空白环绕</span>
  </div>
  <div class="joint-legend">
    <span><i class="joint-swatch"></i>关节</span>
    <span><i class="joint-swatch grab">✥</i>移动</span>
    <span><i class="joint-swatch turn">↻</i>转身</span>
  </div>
</div>`

/**
 * The prop panel and the popover share classes but have ids of their own, so a lookup for either
 * should go by id. Their option groups, like the action library, have no buttons until they are
 * built at mount.
 */
const panels = `
<div id="action-panel" class="prop-panel action-panel" hidden>
  <div class="prop-panel-header">动作预设<span id="action-status" class="prop-selected-hand" role="status">未选择</span></div>
  <button type="button" id="recipe-save-button" class="recipe-button" aria-label="保存当前手动姿势配方为 JSON">保存当前配方（JSON）</button>
  <div class="action-section-label">动作分类</div>
  <div id="action-interaction-options" class="action-library" role="group" aria-label="静态动作库"></div>
</div>
<div id="prop-panel" class="prop-panel" hidden>
  <div class="prop-panel-header">手持物<span id="prop-selected-hand" class="prop-selected-hand">Halden · 左手</span></div>
  <div id="prop-hand-selector" class="prop-hand-selector" role="group" aria-label="选择手"></div>
  <p id="prop-occupied-note" class="prop-occupied-note" hidden></p>
  <div id="prop-options" class="prop-options" role="group" aria-label="选择手持物"></div>
</div>
<div id="hand-prop-popover" class="hand-prop-popover" role="dialog" aria-label="选择手持物" hidden>
  <div id="hand-prop-popover-title" class="hand-prop-popover-title"></div>
  <p id="hand-prop-popover-note" class="prop-occupied-note" hidden></p>
  <div id="hand-prop-popover-options" class="prop-options hand-prop-popover-options" role="group" aria-label="选择手持物"></div>
</div>
<div id="camera-panel" class="camera-panel" hidden>
  <div class="camera-panel-title">镜头设置</div>
  <button type="button" id="center-camera-button">居中人物</button>
  <button type="button" id="default-camera-button">默认镜头</button>
</div>`

/**
 * Each name becomes both an id and a `data-sheet` value, such as `sheet-people` and `people`.
 * `camera` and `edit` have a sheet but no tab below, so they can be opened only from code.
 */
const sheets = ['people', 'camera', 'props', 'edit', 'poses', 'labels']
  .map((name) => `<div id="sheet-${name}" class="camera-sheet" data-sheet="${name}" hidden></div>`)
  .join('')

/**
 * The order here is the order on screen, and the page test checks it. Each key must be one of the
 * sheet names above. None is selected, since no sheet is open at first.
 */
const tabs = [
  ['people', '角色'],
  ['poses', '姿势'],
  ['props', '物品'],
  ['labels', '显示'],
]
  .map(
    ([sheet, text]) =>
      `<button type="button" class="camera-tab" role="tab" data-sheet="${sheet}" aria-selected="false">${text}</button>`,
  )
  .join('')

/**
 * Tabs and sheets both carry `data-sheet`, so a selector needs the class too: `[data-sheet=props]`
 * alone finds the sheet first, because the sheets stand before the tabs.
 */
const cameraDock = `
<div class="camera-dock" role="group" aria-label="拍摄控制">
  <button type="button" id="dock-grab" class="dock-grab" aria-label="收起操作区" aria-expanded="true"><span class="dock-grab-bar"></span></button>
  <div class="camera-sheets">${sheets}</div>
  <div class="camera-tabs" role="tablist" aria-label="面板">${tabs}</div>
  <div class="camera-bar">
    <button type="button" id="dezaz-reset-button" class="dezaz-reset-button" aria-label="重置镜头和姿势"><i class="ph-bold ph-arrow-counter-clockwise" aria-hidden="true"></i><span>重置</span></button>
    <button type="button" id="shutter-button" class="shutter-button" aria-label="拍照"><span class="shutter-ring"></span><span class="shutter-core"></span></button>
    <button type="button" id="dezaz-edit-button" class="dezaz-edit-button" aria-label="编辑，显示关节控制点" aria-pressed="false"><i class="ph-bold ph-person-arms-spread" aria-hidden="true"></i><span>编辑</span></button>
  </div>
</div>`

export const controlsSection = `
<section class="controls" aria-label="人物设置和导出">
  <div class="label-toggles" role="group" aria-label="头顶标签显示">
    <span class="label-toggles-title">头顶显示</span>
    ${labelToggle('height-toggle', '显示头顶身高数字', '身高', 'Height')}
    ${labelToggle('name-toggle', '显示头顶姓名', '姓名', 'Name')}
  </div>
  ${personCards}
  ${actionRow}
  ${jointTray}
  ${panels}
  ${cameraDock}
</section>`
