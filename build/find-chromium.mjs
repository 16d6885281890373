/*
 * Finds a browser that can be run, or installs one, and returns its path or an empty string that
 * leaves the choice to Playwright.
 */
import { execFileSync, spawnSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

function onPath() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  // The order of folders outranks that of names: `google-chrome` in an earlier folder wins over
  // `chromium` in a later one.
  return folders.flatMap((folder) => NAMES.map((name) => join(folder, name))).find(isRunnable)
}

function isRunnable(file) {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}

/** The browser for the journeys: a setting, the machine's own, or one installed now. */
export function findChromium() {
  // The setting is taken as it is, without the check that files on the path go through.
  const found = process.env.CHROMIUM_PATH || onPath()
  if (found) return found
  console.log('No Chromium here: installing one for the journeys.')
  const isDebianRoot = process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0
  if (isDebianRoot) {
    execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' })
    execFileSync('apt-get', ['install', '-y', '-qq', 'chromium', 'fonts-noto-cjk'], { stdio: 'inherit' })
    return onPath()
  }
  // On Windows `npx` is a command script, which needs a shell to run.
  execFileSync('npx', ['playwright', 'install', 'chromium'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  return '' // Playwright finds its own
}
