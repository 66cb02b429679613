import type { WorkflowHostCalls } from '#main/workflowWorker'

/** Functions that answer calls of the assistant, at once or later. */
export type HostAnswers<Calls extends Partial<WorkflowHostCalls>> = {
  readonly [Name in keyof Calls]: Calls[Name] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Result | Promise<Result>
    : never
}
