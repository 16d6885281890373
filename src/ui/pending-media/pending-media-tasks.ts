/*
 * Holds the pending tasks in a shallow ref, mirrors them to local storage and tells listeners
 * about each write. Changes go through write(), which drops what is older than a day, updates the
 * ref, stores it and then fires a window event. The runner listens to that event, so a needless
 * write would start another round. Reading the active tasks checks age and owner anew.
 */
import { shallowReadonly, shallowRef } from 'vue'
import { getSessionUserId } from '@/core/session/access'
import { LocalStorageAdapter } from '@/platform/storage'
import { normalizePendingMediaTask } from './normalize-media-task'
import type { PendingMediaTask } from './pending-media-task'

const STORAGE_KEY = 'corvane.pendingMediaTasks.v1'
const CHANGED_EVENT = 'corvane:pending-media-tasks-changed'
const KEPT_MS = 24 * 60 * 60 * 1000

const store = new LocalStorageAdapter()
const isFresh = ({ createdAt }: PendingMediaTask): boolean => Date.now() - createdAt < KEPT_MS
const isOwn = ({ userId }: PendingMediaTask): boolean => userId === getSessionUserId()

/**
 * Runs while the module loads, so the store and the checks above must be defined before it, and
 * the session must be known: tasks of another user are filtered out.
 */
const tasks = shallowRef<readonly PendingMediaTask[]>(load())

/** Newest first. They outlive the app for a day. */
export const pendingMediaTasks = shallowReadonly(tasks)

function load(): PendingMediaTask[] {
  try {
    const stored: unknown = JSON.parse(store.getItem(STORAGE_KEY) ?? '[]')
    const read = Array.isArray(stored) ? stored.map(normalizePendingMediaTask) : []
    return read.filter((task) => task !== null).filter((task) => isFresh(task) && isOwn(task))
  } catch {
    return [] // no storage, or nothing that can be read
  }
}

function write(next: readonly PendingMediaTask[]): void {
  // Set before storing, so that with full or blocked storage the tasks still work until the page
  // closes.
  tasks.value = next.filter(isFresh)
  try {
    store.setItem(STORAGE_KEY, JSON.stringify(tasks.value))
  } catch (error) {
    console.debug('[cw-media] tasks kept only in this page', error)
  }
  // Listeners run synchronously inside this call and already see the new list.
  window.dispatchEvent(new Event(CHANGED_EVENT))
}

export function onPendingMediaTasksChanged(listener: () => void): () => void {
  window.addEventListener(CHANGED_EVENT, listener)
  return () => window.removeEventListener(CHANGED_EVENT, listener)
}

export function findPendingMediaTask(id: string): PendingMediaTask | null {
  return tasks.value.find((task) => task.id === id) ?? null
}

/**
 * Failed tasks are included. The filter returns a new array, so a caller may reverse it without
 * disturbing the stored order.
 */
export function activePendingMediaTasks(): PendingMediaTask[] {
  return tasks.value.filter((task) => isFresh(task) && isOwn(task))
}

export function upsertPendingMediaTask(task: PendingMediaTask): void {
  // An existing task with this id is replaced and moves to the front.
  write([task, ...tasks.value.filter(({ id }) => id !== task.id)].filter(isOwn))
}

type Changes = Partial<Pick<PendingMediaTask, 'status' | 'jobId' | 'errorText' | 'sendingStartedAt'>>

/** Every write runs the tasks again: one that changes nothing is none, or they would never rest. */
export function patchPendingMediaTask(id: string, changes: Changes): void {
  const task = findPendingMediaTask(id)
  const fields = Object.keys(changes) as (keyof Changes)[]
  if (!task || fields.every((field) => task[field] === changes[field])) return
  const updatedAt = Date.now()
  // Unlike an upsert, this keeps the task's place in the list.
  write(tasks.value.map((each) => (each === task ? { ...task, ...changes, updatedAt } : each)))
}

export function failPendingMediaTask(id: string, errorText: string): void {
  patchPendingMediaTask(id, { status: 'failed', errorText })
}

export function removePendingMediaTask(id: string): void {
  if (findPendingMediaTask(id)) write(tasks.value.filter((task) => task.id !== id))
}

export function clearPendingMediaTasks(): void {
  write([])
}
