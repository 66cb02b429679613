import { expect, test } from 'vitest'
import {
  attachmentDisplayName,
  CREATE_TASKS,
  createModes,
  isControlLikeMode,
  PANEL_MODES,
  TAB_MODES,
  tabIndexForMode,
  taskLabelKey,
  toPanelAttachment,
} from './index.ts'

test('every mode has its tab, its label and a number key of its own', () => {
  expect(
    PANEL_MODES.map(({ id, shortcut }) => [shortcut, id, tabIndexForMode(id), taskLabelKey(id)]),
  ).toEqual([
    [1, 'auto', false, 'common:panel.modes.generate.label'],
    [2, 'control', 0, 'common:panel.modes.generate.label'],
    [3, 'generate', 1, 'common:panel.modes.generate.label'],
    [4, 'summarize', 1, 'common:panel.modes.summarize.label'],
    [5, 'rewrite', 1, 'common:panel.modes.rewrite.label'],
    [6, 'translate', 1, 'common:panel.modes.translate.label'],
    [7, 'automate', 2, 'common:panel.modes.generate.label'],
  ])
  expect(TAB_MODES.map(tabIndexForMode)).toEqual([0, 1, 2])
  expect(PANEL_MODES.map(({ id }) => id).filter(isControlLikeMode)).toEqual(['auto', 'control'])
  expect(CREATE_TASKS.map(({ type }) => type)).toEqual(createModes)
})

test.each([
  ['C:\\Users\\me\\Documents\\', 'Documents'],
  ['/tmp/report.pdf', 'report.pdf'],
  ['report.pdf', 'report.pdf'],
  ['/', ''],
])('the path %s is shown as "%s"', (path, name) => {
  expect(attachmentDisplayName(path)).toBe(name)
  expect(toPanelAttachment(path, 'file')).toEqual({ path, name: name || path, kind: 'file' })
})
