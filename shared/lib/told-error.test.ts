import { expect, test } from 'vitest'
import { ToldError, toldText } from './index.ts'

test('a window shows what was written for people, and nothing of any other failure', () => {
  const across = (error: Error) =>
    toldText(new Error(`Error invoking remote method 'projects-export': ${error}`))
  expect([
    toldText(new ToldError('Zu groß.')),
    across(new ToldError('Zu groß.')),
    across(new Error("EACCES: permission denied, open '/letters'")),
  ]).toEqual(['Zu groß.', 'Zu groß.', null])
})
