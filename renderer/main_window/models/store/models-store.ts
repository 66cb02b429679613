import { create } from 'zustand'
import type { WorkflowCapability } from '#shared/models'
import { type DownloadView, noDownload } from '../downloads/index.ts'
import { createModelCatalogue, type ModelCatalogueState } from './model-catalogue.ts'

interface ModelsState extends ModelCatalogueState {
  /** How far the download of the model for workflows has come. */
  downloadState: DownloadView
  /** Whether workflows can run on this computer; null while that isn't known. */
  workflowCapability: WorkflowCapability | null
  isWorkflowPlatformSupported: boolean
  setDownloadState(downloadState: DownloadView): void
  setWorkflowCapability(capability: WorkflowCapability): void
}

/** What a window knows of this computer's models, and of what they can do here. */
export const useModelsStore = create<ModelsState>()((set) => ({
  downloadState: noDownload,
  workflowCapability: null,
  isWorkflowPlatformSupported: false,
  ...createModelCatalogue(set),

  setDownloadState: (downloadState) => set({ downloadState }),
  setWorkflowCapability: (workflowCapability) =>
    set({ workflowCapability, isWorkflowPlatformSupported: workflowCapability.supported }),
}))
