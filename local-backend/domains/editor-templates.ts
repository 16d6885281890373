/*
 * Serves a fixed list of templates, whole or one by key, and draws random names. It keeps no
 * state. The open paths are built from the same list that the routes search, so a new template's
 * path joins them without further work.
 */
import type { CreateDomain } from '../context'
import { ApiFailure, text } from '../http'
import { randomName } from '../people/names'
import { EDITOR_TEMPLATES } from '../templates/editor-templates'

const BASE = '/v1/character-editor-templates'

/** The forms in which characters are written, and names for those who have none yet. */
export const editorTemplates: CreateDomain = () => ({
  open: [BASE, ...EDITOR_TEMPLATES.map(({ key }) => `${BASE}/${key}`)],
  routes(app) {
    app.get(BASE, (context) => {
      const type = context.req.query('targetCharacterType')
      // Without a type in the query all templates pass.
      return context.json({
        items: EDITOR_TEMPLATES.filter(({ targetCharacterType }) => !type || targetCharacterType === type),
      })
    })
    app.get(`${BASE}/:key`, (context) => {
      const template = EDITOR_TEMPLATES.find(({ key }) => key === context.req.param('key'))
      if (!template) throw new ApiFailure(404, 'editor_template_not_found')
      return context.json(template)
    })
    app.get('/v1/tuijian/random-name', (context) => {
      // Names to avoid come separated by commas: "a,b" excludes a and b.
      const excluded = text(context.req.query('exclude')).split(',')
      const name = randomName(text(context.req.query('gender')), excluded)
      if (!name) throw new ApiFailure(404, 'name_pool_empty')
      return context.json({ name })
    })
  },
})
