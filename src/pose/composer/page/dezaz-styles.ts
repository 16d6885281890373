/*
 * Joins five style sheets into one text; between equally specific rules, the later sheet wins.
 */
import dialogs from './styles/dezaz-dialogs.css?raw'
import dock from './styles/dezaz-dock.css?raw'
import poses from './styles/dezaz-poses.css?raw'
import sheets from './styles/dezaz-sheets.css?raw'
import stage from './styles/dezaz-stage.css?raw'

export const dezazStyles = [stage, dock, sheets, poses, dialogs].join('\n')
