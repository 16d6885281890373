/**
 * Builds the stage section of the page: the element the 3D stage is mounted in, with the header,
 * hint, free mode tray and toast after it. Everything is a constant string, and its `data-`
 * attributes tell the binding code what each button stands for.
 */
const icon = (name: string, more = '') => `<i class="ph-bold ph-${name}${more}" aria-hidden="true"></i>`

/**
 * The back and record buttons start hidden. In `icon`, the second argument is appended as it is,
 * so it has to begin with a space: `sun` gives the classes `ph-sun sky-icon sky-icon-sun`.
 */
const header = `
<header class="stage-header">
  <div class="stage-header-lead">
    <button type="button" id="stage-back-button" class="round-button" aria-label="返回" title="返回" hidden>${icon('caret-left')}</button>
    <div class="brand">双人姿势<span>3D</span></div>
  </div>
  <div class="view-switch" role="group" aria-label="切换视角">
    <button type="button" class="active" data-view="orbit" aria-pressed="true">环绕</button>
    <button type="button" data-view="selfie" aria-pressed="false">自拍</button>
  </div>
  <div class="stage-header-actions">
    <button type="button" id="sky-toggle" class="sky-toggle" role="switch" aria-checked="false" aria-label="切换为夜晚" title="日夜切换"><span class="sky-knob">${icon('sun', ' sky-icon sky-icon-sun')}${icon('moon', ' sky-icon sky-icon-moon')}</span></button>
    <button type="button" id="photo-record-button" class="round-button" aria-label="合照记录" title="合照记录" hidden>${icon('image')}<span>合照记录</span></button>
  </div>
</header>`

/**
 * Person, stance and lift buttons carry their value in the attribute, with the sign of the lift
 * giving the direction. Reset has an attribute without a value, so it is found by its presence.
 */
const freeTray = `
<div id="free-tray" class="free-tray" role="group" aria-label="自由模式：拖白点摆姿势，碰到对方会停" hidden>
  <div class="free-row main">
    <button type="button" class="free-button person" data-free-person="A">Ruvi</button>
    <button type="button" class="free-button person" data-free-person="B">Halden</button>
    <button type="button" class="free-button" data-free-stance="stand">站</button>
    <button type="button" class="free-button" data-free-stance="sit">坐</button>
    <button type="button" class="free-button" data-free-stance="kneel">跪</button>
    <button type="button" class="free-button" data-free-stance="lie">躺</button>
  </div>
  <div class="free-row tools">
    <span class="free-title">自由模式</span>
    <button type="button" class="free-button" data-free-lift="1">升高</button>
    <button type="button" class="free-button" data-free-lift="-1">降低</button>
    <button type="button" class="free-button" data-free-reset>重置</button>
  </div>
</div>`

/**
 * `data-view` has to agree with the button marked active in the header. Without `#stage-root` the
 * mount creates no stage.
 */
export const stageSection = `
<section id="stage" class="viewer" data-view="orbit" aria-label="双人姿势模拟器 3D 预览">
  <div id="stage-root" class="stage"></div>
  ${header}
  <div id="stage-hint" class="stage-hint" hidden></div>
  ${freeTray}
  <div id="toast" class="toast" role="status" aria-live="polite"></div>
</section>`
