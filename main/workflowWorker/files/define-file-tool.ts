import type { z } from 'zod'
import { messageOf } from '#shared/lib'
import { defineTool, type Tool, type ToolAnswer, type ToolContext } from '../tools/index.ts'
import { FilesystemDenied, UserFiles } from './access/index.ts'

interface FileToolDefinition<Input extends z.ZodObject>
  extends Pick<Tool, 'name' | 'touches' | 'approval' | 'isDoneOnce' | 'isGathering'> {
  readonly description?: string
  readonly input: Input
  run(input: z.infer<Input>, files: UserFiles, context: ToolContext): Promise<ToolAnswer>
}

/** A tool that works with the person's files. What goes wrong there becomes its answer. */
export const defineFileTool = <Input extends z.ZodObject>(definition: FileToolDefinition<Input>): Tool =>
  defineTool({
    touches: () => ['explorer'],
    ...definition,
    run: async (input: z.infer<Input>, context: ToolContext) => {
      let files: UserFiles | undefined
      try {
        context.signal.throwIfAborted()
        files = await UserFiles.open(context)
        return await definition.run(input, files, context)
      } catch (error) {
        context.signal.throwIfAborted()
        return formatFsError(definition.name, files?.permission.explain(error) ?? error)
      }
    },
  })

const formatFsError = (tool: string, error: unknown): ToolAnswer => {
  const message = messageOf(error)
  return error instanceof FilesystemDenied
    ? { text: message, status: 'executing-permission-block', details: { scope: error.scope } }
    : `Error (${tool}): ${message}`
}
