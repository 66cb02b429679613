import { expect, test } from 'vitest'
import { findQuestion } from './index.ts'
import { screenOf } from './testing/index.ts'

test.each([
  ['a window of its own', 'Window "Mail"\n  Text "Send it?"\n  Button "Yes"\n  Button "No"', 'Send it?'],
  [
    'a dialog in front of a window in which people work',
    'Window "Letter"\n  Edit "Text"\n  Window "Word"\n    Text "Save the changes?"\n    CheckBox "Always"\n    Button "Save"',
    'Save the changes?',
  ],
  ['a window in which people write', 'Window "Chat"\n  Text "Ada"\n  Edit "Message"\n  Button "Send"', null],
  [
    'a dialog that has gone',
    'Window "Letter"\n  Edit "Text"\n  Window "Word" off\n    Text "Save?"\n    Button "Save"',
    null,
  ],
  ['a player', 'Window "Music"\n  Text "Blue in Green"\n  Button "Next"', null],
  ['a picture', 'Window "Photos"\n  Image "Cat"', null],
])('%s', (_, screen, question) => {
  expect(findQuestion(screenOf(screen))).toBe(question)
})
