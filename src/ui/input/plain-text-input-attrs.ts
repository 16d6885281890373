/** For every free-text field: the phone shall not correct Chinese prose as if it were English. */
export const plainTextInputAttrs = {
  lang: 'zh-Hans',
  autocorrect: 'off',
  autocapitalize: 'off',
  spellcheck: false,
} as const
