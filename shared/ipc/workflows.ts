import type { DocumentTemplates } from '#shared/settings'

/** Where the assistant may work on this computer. */
export interface WorkspaceFolders {
  readonly workspaceFolderPath: string | null
  readonly restrictToFolder: boolean
  readonly newFileFolderPath: string | null
}

export interface WorkflowMessagesToMain {
  'workflows-folders-updated': (folders: WorkspaceFolders) => void
  'workflows-templates-updated': (templates: Partial<DocumentTemplates>) => void
}
