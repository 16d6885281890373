/*
 * Runs the chat-answers journey alone against a server that must already listen on port 5367, as
 * none is started here.
 */
import { defineConfig } from '@playwright/test'
export default defineConfig({ testDir: '/work/main/e2e', testMatch: 'chat-answers.test.ts', timeout: 60000, expect: { timeout: 10000 }, reporter: 'list', outputDir: '/tmp/pw-out',
  use: { baseURL: 'http://localhost:5367', viewport: { width: 390, height: 844 }, locale: 'zh-CN', launchOptions: { executablePath: '/usr/bin/chromium' } } })
