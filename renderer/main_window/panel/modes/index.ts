/** The words of the composer: its modes, tasks and contexts. */
export {
  attachmentDisplayName,
  CONTEXT_SOURCES,
  type PanelAttachment,
  type PanelContextValue,
  toPanelAttachment,
} from './contexts.ts'
export { CREATE_TASKS } from './create-tasks.ts'
export {
  createModes,
  DEFAULT_PANEL_MODE,
  isControlLikeMode,
  isCreateMode,
  offeredModes,
  PANEL_MODES,
  type PanelMode,
  TAB_MODES,
  tabIndexForMode,
  taskLabelKey,
  toneOfMode,
} from './panel-modes.ts'
