/*
 * Checks that fillPage escapes markup in values and throws, naming the blank, when a value is
 * missing.
 */
import { expect, test } from 'vitest'
import { fillPage } from './site-pages'

test('what a deployment says about itself stays text, and no blank is left open', () => {
  expect(fillPage('<p>{{companyName}}</p>', { companyName: 'A&B <b>' })).toBe('<p>A&#38;B &#60;b&#62;</p>')
  expect(() => fillPage('{{companyName}}', {})).toThrow('companyName')
})
