import { expect, test } from 'vitest'
import { withNotes } from './answer-notes.ts'

const titles = { changed: 'Changed:', unnamed: 'Please check:' }
const none = { changed: [], unnamed: [] }

test.each([
  ['Done.', none, 'Done.'],
  ['I corrected letter.txt.', { ...none, changed: ['~/letter.txt'] }, 'I corrected letter.txt.'],
  [
    'I corrected letter.txt.',
    { changed: ['~/letter.txt', '~/suppliers.csv'], unnamed: ['bob@examp1e.com'] },
    'I corrected letter.txt.\n\nChanged: suppliers.csv\n\nPlease check: bob@examp1e.com',
  ],
  [
    'A draft for bob@example.com',
    { ...none, unnamed: ['eve@b.example'] },
    'A draft for bob@example.com\n\nPlease check: eve@b.example',
  ],
])('after %j with %j people read %j', (answer, done, expected) => {
  expect(withNotes(answer, done, titles)).toBe(expected)
  expect(withNotes(answer, done, undefined)).toBe(answer)
})
