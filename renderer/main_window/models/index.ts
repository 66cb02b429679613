/** The language models that this computer can run, and how they get here. */
export * from './downloads/index.ts'
export { modelsData, modelsSignOut, syncModelCatalog } from './follow-models.ts'
export { reportWorkflows } from './report-workflows.ts'
