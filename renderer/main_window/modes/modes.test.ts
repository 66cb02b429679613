import { expect, test } from 'vitest'
import { isControlLikeMode, PANEL_MODES, tabOfMode, taskLabelKey } from './index.ts'

test('every mode has its tab, its label and a number key of its own', () => {
  expect(PANEL_MODES.map(({ id, shortcut }) => [shortcut, id, tabOfMode(id), taskLabelKey(id)])).toEqual([
    [1, 'auto', false, 'common:panel.modes.generate.label'],
    [2, 'control', 'control', 'common:panel.modes.generate.label'],
    [3, 'generate', 'create', 'common:panel.modes.generate.label'],
    [4, 'summarize', 'create', 'common:panel.modes.summarize.label'],
    [5, 'rewrite', 'create', 'common:panel.modes.rewrite.label'],
    [6, 'translate', 'create', 'common:panel.modes.translate.label'],
    [7, 'automate', 'automate', 'common:panel.modes.generate.label'],
  ])
  expect(PANEL_MODES.map(({ id }) => id).filter(isControlLikeMode)).toEqual(['auto', 'control'])
})
