/*
 * Follows the template loader through a stubbed `fetch`, counting requests to tell a shared or
 * kept answer from a fresh one.
 */
import { expect, test, vi } from 'vitest'
import { useCharacterEditorTemplates } from './use-character-editor-templates'

test('a template is asked for once, and again only when it has to be fresh or was refused', async () => {
  // Each call builds a new response, because a response's body can be read only once.
  const fetched = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async () => Response.json({ key: 't', fields: [] }))
  const { loadTemplateByKey, loadPublishedTemplates, errorMsg } = useCharacterEditorTemplates()
  // Both calls run at the same time and differ only in blanks and the cache flag, yet share one
  // request.
  await Promise.all([loadTemplateByKey(' t '), loadTemplateByKey('t', { cache: true })])
  await loadTemplateByKey('t', { cache: true })
  expect(fetched).toHaveBeenCalledTimes(1)
  await loadTemplateByKey('t')
  expect(fetched).toHaveBeenCalledTimes(2)
  await expect(loadTemplateByKey(' ')).rejects.toThrow('editor_template_key_required')

  fetched.mockImplementation(async () => new Response('gone', { status: 500 }))
  await expect(loadTemplateByKey('u', { cache: true })).rejects.toThrow('gone')
  await expect(loadPublishedTemplates('persona')).rejects.toThrow('gone')
  expect(errorMsg.value).toBe('操作失败，请重试')
  fetched.mockImplementation(async () => Response.json({ key: 'u', fields: [] }))
  // The refused request for `u` was not kept, so asking again reaches the server and succeeds.
  expect(await loadTemplateByKey('u', { cache: true })).toMatchObject({ key: 'u' })
})
