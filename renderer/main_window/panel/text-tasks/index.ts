/** Texts that the model on this computer writes because somebody asked for them in the panel or by voice. */
export { onRefusedTask, tellRefused } from './refused-tasks.ts'
export { runTextTask } from './run-text-task.ts'
export { useKeptText } from './use-kept-text.ts'
export { usePanelTextTasks } from './use-panel-text-tasks.ts'
export { useTextNews } from './use-text-news.ts'
