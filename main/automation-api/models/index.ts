/** Which language model the runs of other programs have. */
export { AutomateModels } from './automate-models.ts'
