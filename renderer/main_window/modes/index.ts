/** The words of the composer: its modes and their tabs, tasks and contexts. */
export { CREATE_TASKS, createModes } from './create-tasks.ts'
export {
  DEFAULT_PANEL_MODE,
  isControlLikeMode,
  isCreateMode,
  offeredModes,
  PANEL_MODES,
  type PanelMode,
  taskLabelKey,
} from './panel-modes.ts'
export { PANEL_TABS, type PanelTab, tabOfMode, toneOfMode } from './panel-tabs.ts'
