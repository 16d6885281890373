/*
 * Runs Playwright's own command line under the current Node with the caller's arguments and the
 * located Chromium.
 */
import { spawnSync } from 'node:child_process'
import { findChromium } from './find-chromium.mjs'

const { status } = spawnSync(
  process.execPath,
  ['node_modules/@playwright/test/cli.js', 'test', ...process.argv.slice(2)],
  {
    stdio: 'inherit',
    env: { ...process.env, CHROMIUM_PATH: findChromium() },
  },
)
// A run ended by a signal has a null status and must count as failed.
process.exit(status ?? 1)
