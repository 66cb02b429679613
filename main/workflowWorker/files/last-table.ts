import type { ToolContext } from '../tools/index.ts'

const newLastTable = (): { path?: string } => ({})

/** The table that was opened last in this run, which the model needn't name again. */
export const lastTableOf = (context: Pick<ToolContext, 'forRun'>) => context.forRun(newLastTable)
