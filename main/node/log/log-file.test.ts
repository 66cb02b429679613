import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { keepLogIn } from './log-file.ts'
import { createLogger } from './logger.ts'

let folder: string
const file = () => join(folder, 'logs/norvanta.log')

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-log-'))
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  keepLogIn(join(folder, 'logs'))
})
afterEach(() => removeFolder(folder))

test('what people sign in with never gets into the log', () => {
  const failure = new Error('Request failed: https://cloud.example/sign-in?code=hidden1#hidden2')
  // Libraries hang the whole request on what they throw.
  Object.assign(failure, { config: { headers: { Authorization: 'Bearer hidden3' } } })
  const token = 'eyJhbGciOiJIUzI1NiJ9.eyJzdWIiOiJoaWRkZW4ifQ.hidden4'
  createLogger('[Test]:').error('It failed', failure, { apiKey: 'hidden5', count: 3, tokens: 12 })
  createLogger('[Test]:').info(`Authorization: Bearer hidden6, then ${token}, wss://hidden7@hub.example/`)
  createLogger('[Test]:').info(`password=hidden8 in ${homedir()}/notes.txt`)
  const text = readFileSync(file(), 'utf8')
  expect(text).not.toMatch(/hidden|eyJ/)
  expect(text).not.toContain(homedir())
  expect(text).toMatch(
    /^\d{4}-\S+Z error \[Test\]: It failed Error: Request failed: https:\/\/cloud\.example/,
  )
  expect(text).toContain('count: 3, tokens: 12')
  expect(text).toContain('in ~/notes.txt')
})

test('there are never more than two files', () => {
  const logger = createLogger('[Test]:')
  for (const letter of ['a', 'b', 'c']) {
    writeFileSync(file(), letter.repeat(5_000_000))
    logger.info('One more')
  }
  expect(readdirSync(join(folder, 'logs'))).toEqual(['norvanta.log', 'norvanta.old.log'])
  expect(readFileSync(file(), 'utf8')).toMatch(/^\S+ info \[Test\]: One more\n$/)
})
