// Adds up what the last test run left in test-results/ and closes with one plain line.
import { readFileSync } from 'node:fs'

function read(file) {
  try {
    return JSON.parse(readFileSync(`test-results/${file}`, 'utf8'))
  } catch {
    return null
  }
}

const units = read('units.json')
const journeys = read('journeys.json')?.stats
const passed = (units?.numPassedTests ?? 0) + (journeys?.expected ?? 0) + (journeys?.flaky ?? 0)
let failed = (units?.numFailedTests ?? 0) + (journeys?.unexpected ?? 0)
if (process.argv[2] !== '0') failed = Math.max(failed, 1)
console.log(`${passed} passed, ${failed} failed`)
