import { join } from 'node:path'
import { app, Notification, safeStorage } from 'electron'
import { runWithPanelPromptVisible } from '#main/ai-history'
import { ScheduleChannel, ScheduledTaskNotifier, ScheduledTasksService } from '#main/schedule'
import type { ControlServices } from './control.ts'
import type { DesktopServices } from './desktop.ts'
import type { ShellServices } from './shell.ts'
import type { WorkflowServices } from './workflows.ts'

type ScheduleParts = ConstructorParameters<typeof ScheduleChannel>[0]

/** Builds the schedule of what people have the assistant do at set times. */
export const buildScheduleServices = ({
  windows,
  deepLinks,
  workflowChannel,
  panelWorkflows,
  commandGate,
}: ShellServices &
  Pick<ControlServices, 'commandGate'> &
  DesktopServices &
  WorkflowServices & { readonly panelWorkflows: ScheduleParts['panel'] }) => ({
  scheduleChannel: new ScheduleChannel({
    windows,
    tasks: new ScheduledTasksService({
      baseDir: join(app.getPath('userData'), 'storage/scheduled-tasks'),
      encryption: safeStorage,
      runKeychainCall: runWithPanelPromptVisible(windows, process.platform),
    }),
    notifier: new ScheduledTaskNotifier({
      Notification,
      openScheduledTasksPage: () => deepLinks.showPage('scheduled-tasks'),
    }),
    panel: panelWorkflows,
    assistant: workflowChannel,
    mayBegin: () => commandGate.isOpen,
  }),
})

export type ScheduleServices = ReturnType<typeof buildScheduleServices>
