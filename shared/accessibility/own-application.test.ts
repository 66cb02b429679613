import { expect, it } from 'vitest'
import { getCursorFocusApp, getRelevantScope, Scope } from './index.ts'

it.each([
  ['Editor', 'Browser', 'Editor', Scope.CurrentApp],
  ['Norvanta.exe', 'Browser', 'Browser', Scope.PreviousApp],
  ['electron', 'Browser', 'Browser', Scope.PreviousApp],
  ['norvanta', '', null, Scope.PreviousApp],
  ['', '', null, Scope.CurrentApp],
  [null, undefined, null, Scope.CurrentApp],
])('with %j in front and %j before, the person works in %j', (current, previous, app, scope) => {
  expect([getCursorFocusApp(current, previous), getRelevantScope(current, previous)]).toEqual([app, scope])
})
