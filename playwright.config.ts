import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { defineConfig } from '@playwright/test'

const PORT = 4173

/** Journeys run against the built phone with its local server; each makes its own account. */
export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.test.ts',
  fullyParallel: true,
  workers: 4,
  // Long waits cost nothing where all goes well, and a busy machine takes its time.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  // Emptied at each run; beside it lies what the unit tests reported.
  outputDir: 'test-results/journeys',
  reporter: [['list'], ['json', { outputFile: 'test-results/journeys.json' }]],
  use: {
    baseURL: `http://localhost:${PORT}`,
    viewport: { width: 390, height: 844 },
    locale: 'zh-CN',
    screenshot: 'only-on-failure',
    launchOptions: { executablePath: process.env.CHROMIUM_PATH || undefined },
  },
  webServer: {
    command: `node --env-file=build/tools.env node_modules/vite/bin/vite.js preview --port ${PORT} --strictPort --bypass-lock`,
    url: `http://localhost:${PORT}/app/`,
    env: { LOCAL_STATE: join(tmpdir(), `corvane-journeys-${process.pid}`) },
    reuseExistingServer: false,
  },
})
