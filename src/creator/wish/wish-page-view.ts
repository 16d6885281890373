/**
 * Names the views of the wish page, exactly one at a time.
 */
export type WishPageView =
  'pager' | 'template' | 'records' | 'record-detail' | 'import' | 'deepseek' | 'confirm' | 'edit' | 'result'
