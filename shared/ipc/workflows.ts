import type { DocumentTemplates } from '#shared/settings'

/** Where the assistant may work on this computer. */
export interface WorkspaceFolders {
  readonly workspaceFolderPath: string | null
  readonly restrictToFolder: boolean
  readonly newFileFolderPath: string | null
}

/** A task of the schedule that is due. */
export interface ScheduledRunRequest {
  readonly taskId: string
  readonly runId: string
  /** What the person asked for, as the panel takes it. Nobody on the way looks into it. */
  readonly input: unknown
}

/** The panel runs every workflow. */
export interface WorkflowMessagesToPanel {
  /** Another device asks for it. */
  'workflows-start': (request: { readonly prompt: string }) => void
  'workflows-run-scheduled': (run: ScheduledRunRequest) => void
}

export interface WorkflowMessagesToMain {
  /** The panel takes scheduled runs from now on. */
  'workflows-runner-ready': () => void
  'workflows-folders-updated': (folders: WorkspaceFolders) => void
  'workflows-templates-updated': (templates: Partial<DocumentTemplates>) => void
}
