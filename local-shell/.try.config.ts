/*
 * Extends the base Vite config with the localShell plugin and a separate cache folder.
 */
import base from '../vite.config'
import { localShell } from './plugin'
export default { ...base, cacheDir: '/tmp/pf-vite-cache', plugins: [...(base.plugins ?? []), localShell()] }
