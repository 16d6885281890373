import { dezazStyles } from './dezaz-styles'
import { pageText } from './page-text'
import sharedStyles from './styles/shared.css?raw'

/** The look that the app shows. */
export default pageText(sharedStyles, dezazStyles)
