import type { ContentLedgerItem } from '#shared/workflow'
import type { ToolContext } from '../tools/index.ts'

const newPendingTable = (): { item?: ContentLedgerItem } => ({})

/** Rows that were listed for the person. They come with the answer, also when the model doesn't name them. */
export const pendingTableOf = (context: Pick<ToolContext, 'forRun'>) => context.forRun(newPendingTable)
