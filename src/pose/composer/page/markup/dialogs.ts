/**
 * Builds the overlays of the page as strings: the shot preview with its two reference tiles, the
 * progress card, the photo history and the yes-or-no questions. Apart from the flash, they start
 * with `hidden`, and code elsewhere shows them and fills them in.
 */
const referenceTile = (who: string, name: string) => `
<label class="shot-ref" data-who="${who}">
  <input type="file" accept="image/*" aria-label="上传${name}的参考图" />
  <img class="shot-ref-thumb" alt="" hidden />
  <span class="shot-ref-plus" aria-hidden="true">+</span>
  <span class="shot-ref-name">${name}</span>
</label>`

/**
 * In each tile the file input sits inside the label, so a tap anywhere on the tile opens the file
 * picker. `data-who` tells which person the file is for.
 */
const shotPreview = `
<div id="shot-preview" class="shot-preview" hidden>
  <div class="shot-preview-card" role="dialog" aria-modal="true" aria-label="拍照预览">
    <img id="shot-preview-img" alt="拍摄预览" />
    <div id="shot-ref-row" class="shot-ref-row">
      ${referenceTile('A', 'Ruvi')}${referenceTile('B', 'Halden')}
      <p class="shot-ref-copy">点击合影，生成你们的专属合影</p>
    </div>
    <div class="shot-preview-actions">
      <button type="button" id="shot-preview-save" class="shot-preview-save">保存</button>
      <button type="button" id="shot-preview-close" class="shot-preview-close">关闭</button>
    </div>
  </div>
</div>`

/**
 * Progress stands in three places, the `aria-valuenow` of the card, the bar and the text, which
 * have to move together; value and text start at 0.
 */
const photoLoading = `
<div id="photo-loading" class="photo-loading" hidden>
  <div class="photo-loading-card" role="status" aria-live="polite" aria-busy="true" aria-valuemin="0" aria-valuemax="100" aria-valuenow="0">
    <div class="photo-loading-copy">正在合照…</div>
    <div class="photo-loading-bar"><div id="photo-loading-bar-fill"></div></div>
    <div id="photo-loading-pct">0%</div>
  </div>
</div>`

const photoHistory = `
<div id="photo-history" class="photo-history" hidden>
  <div class="photo-history-card" role="dialog" aria-modal="true" aria-label="合照记录">
    <h2 class="photo-history-title">合照记录</h2>
    <p id="photo-history-empty">还没有合照</p>
    <ul id="photo-history-list"></ul>
  </div>
</div>`

interface Question {
  readonly id: string
  readonly label: string
  readonly text: string
  readonly ok: string
}

/**
 * The id is a prefix for the parts: `leave-confirm` gives `leave-confirm-copy`, `leave-confirm-ok`
 * and `leave-confirm-cancel`. It must therefore be unique in the page.
 */
const question = ({ id, label, text, ok }: Question) => `
<div id="${id}" class="photo-confirm" hidden>
  <div class="photo-confirm-card" role="dialog" aria-modal="true" aria-label="${label}">
    <p id="${id}-copy">${text}</p>
    <button type="button" id="${id}-ok" class="photo-confirm-ok">${ok}</button>
    <button type="button" id="${id}-cancel" class="photo-confirm-cancel">取消</button>
  </div>
</div>`

export const dialogs = `
<div id="shutter-flash" class="shutter-flash" aria-hidden="true"></div>
${shotPreview}
${photoLoading}
${photoHistory}
${question({ id: 'photo-confirm', label: '确认删除', text: '删除这张合照？', ok: '删除' })}
${question({ id: 'leave-confirm', label: '确认离开', text: '确认离开么？', ok: '确认' })}`
