/*
 * Hands `startPage` two startups as functions, so neither is imported until called.
 */
import { startPage } from './platform/startup/entry'

void startPage({
  full: () => import('./shell/startup/full-startup'),
  lite: () => import('./shell/startup/lite-startup'),
})
