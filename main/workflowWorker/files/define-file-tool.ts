import type { z } from 'zod'
import type { BuiltInToolName } from '#shared/automation'
import { messageOf } from '#shared/lib'
import {
  defineTool,
  failed,
  type Intent,
  type Tool,
  type ToolAnswer,
  type ToolContext,
  type Touched,
} from '../tools/index.ts'
import { FilesystemDenied, statSafe, UserFiles, versionOf } from './access/index.ts'

interface FileToolDefinition<Input extends z.ZodObject>
  extends Pick<Tool, 'brings' | 'isDoneOnce' | 'isGathering'> {
  readonly name: BuiltInToolName
  readonly description?: string
  readonly input: Input
  touches?(input: z.infer<Input>): Touched
  acts(input: z.infer<Input>, files: UserFiles, context: ToolContext): Intent | Promise<Intent>
  run(input: z.infer<Input>, files: UserFiles, context: ToolContext): Promise<ToolAnswer>
}

/** A tool that works with the person's files. What goes wrong there becomes its answer. */
export const defineFileTool = <Input extends z.ZodObject>(definition: FileToolDefinition<Input>): Tool => {
  const withFiles = async <Result>(
    context: ToolContext,
    act: (files: UserFiles) => Result | Promise<Result>,
  ): Promise<Result | ToolAnswer> => {
    let files: UserFiles | undefined
    try {
      context.signal.throwIfAborted()
      files = await UserFiles.open(context)
      return await act(files)
    } catch (error) {
      context.signal.throwIfAborted()
      return formatFsError(definition.name, files?.permission.explain(error) ?? error)
    }
  }
  return defineTool({
    touches: () => ['explorer'],
    ...definition,
    acts: (input: z.infer<Input>, context: ToolContext) =>
      withFiles<Intent>(context, (files) => definition.acts(input, files, context)),
    run: (input: z.infer<Input>, context: ToolContext) =>
      withFiles(context, async (files) => {
        const answer = await definition.run(input, files, context)
        await noteFile(files, context)
        return answer
      }),
  })
}

/** Notes a file that the call has written: later ones may change and delete it, while nobody else works on it. */
const noteFile = async ({ paths }: UserFiles, { notes }: ToolContext): Promise<void> => {
  const status = notes.producedFilePath && (await statSafe(notes.producedFilePath))
  if (notes.producedFilePath && status)
    notes.file = { path: paths.describePath(notes.producedFilePath), version: versionOf(status) }
}

const formatFsError = (tool: string, error: unknown): ToolAnswer => {
  const message = messageOf(error)
  return error instanceof FilesystemDenied
    ? { text: message, status: 'executing-permission-block', details: { scope: error.scope } }
    : failed(`Error (${tool}): ${message}`)
}
