/** A line that a page has written to its console, as the browser tells it. */
export interface ConsoleCall {
  readonly type: string
  readonly args: readonly { readonly value?: unknown; readonly description?: string }[]
  readonly stackTrace?: {
    readonly callFrames: readonly { readonly url: string; readonly lineNumber: number }[]
  }
}

const levels: Readonly<Record<string, string>> = {
  error: 'error',
  assert: 'error',
  warning: 'warning',
  debug: 'debug',
}

/** The same in one text: errors with where they come from, other values by their names. */
export const consoleMessage = ({ type, args, stackTrace }: ConsoleCall) => {
  const { url = '', lineNumber = 0 } = stackTrace?.callFrames[0] ?? {}
  return {
    level: levels[type] ?? 'info',
    message: args.map(({ value, description }) => description ?? `${value}`).join(' '),
    lineNumber,
    sourceId: url,
  }
}
