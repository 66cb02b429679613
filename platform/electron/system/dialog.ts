import { type ChildProcess, spawn } from 'node:child_process'
import { stateAction } from '../desktop/atoms.ts'
import { runtime } from '../runtime.ts'

interface MessageOptions {
  readonly message: string
  readonly type?: 'none' | 'info' | 'error' | 'question' | 'warning'
  readonly buttons?: readonly string[]
  readonly defaultId?: number
  readonly cancelId?: number
  readonly title?: string
  readonly detail?: string
}

interface FileOptions {
  readonly title?: string
  readonly defaultPath?: string
  readonly filters?: readonly { readonly name: string; readonly extensions: readonly string[] }[]
  readonly properties?: readonly string[]
}

interface ParentWindow {
  getNativeWindowHandle(): Buffer
}

const open = new Set<ChildProcess>()
process.once('exit', () => {
  for (const dialog of open) dialog.kill()
})

/** In front of its window, also when that stays above all others. */
const keepInFront = (dialog: ChildProcess): void => {
  const { desktop } = runtime
  const follow = async (window: number) => {
    const { atoms } = desktop
    const [owner] = await desktop.numbersOf(window, atoms._NET_WM_PID)
    if (owner === dialog.pid)
      desktop.ask(window, '_NET_WM_STATE', [stateAction.add, atoms._NET_WM_STATE_ABOVE, 0, 1])
  }
  const listen = (window: number) => void follow(window).catch(() => undefined)
  desktop.on('active', listen)
  dialog.once('close', () => desktop.off('active', listen))
}

/** Shows a dialog of the desktop and waits for its end. Without the program for it nothing can be asked. */
const ask = (
  parent: ParentWindow | undefined,
  args: readonly string[],
): Promise<{ code: number; text: string }> =>
  new Promise((resolve, reject) => {
    const attached = parent ? ['--modal', `--attach=${parent.getNativeWindowHandle().readUInt32LE()}`] : []
    const dialog = spawn('zenity', [...attached, ...args], { stdio: ['ignore', 'pipe', 'ignore'] })
    open.add(dialog)
    if (parent) keepInFront(dialog)
    let text = ''
    dialog.stdout.on('data', (piece) => {
      text += piece
    })
    dialog.on('error', reject)
    dialog.on('close', (code) => {
      open.delete(dialog)
      resolve({ code: code ?? 1, text: text.replace(/\n$/, '') })
    })
  })

const isParent = (value: object | undefined): value is ParentWindow =>
  value !== undefined && 'getNativeWindowHandle' in value

/** Dialogs come with a window in front or without. */
const split = <Options extends object>(first: object, second?: Options) => ({
  parent: isParent(first) ? first : undefined,
  options: (isParent(first) ? (second ?? {}) : first) as Options,
})

const cancelIdOf = ({ buttons = [], cancelId }: MessageOptions): number => {
  if (cancelId !== undefined) return cancelId
  const named = buttons.findIndex((label) => /^(cancel|no)$/i.test(label))
  return Math.max(0, named)
}

const fileArguments = ({ title, defaultPath, filters = [] }: FileOptions): string[] => [
  '--file-selection',
  ...(title ? [`--title=${title}`] : []),
  ...(defaultPath ? [`--filename=${defaultPath}`] : []),
  ...filters.map(
    ({ name, extensions }) =>
      `--file-filter=${name} | ${extensions.map((end) => (end === '*' ? '*' : `*.${end}`)).join(' ')}`,
  ),
]

export const dialog = {
  async showMessageBox(
    first: object,
    second?: MessageOptions,
  ): Promise<{ response: number; checkboxChecked: boolean }> {
    const { parent, options } = split<MessageOptions>(first, second)
    const { message, detail, title = '', type, buttons = ['OK'] } = options
    const text = detail ? `${message}\n\n${detail}` : message
    const [accept = 'OK', refuse] = buttons
    const common = [`--title=${title}`, `--text=${text}`, '--no-markup', '--width=420']
    const answered = (response: number) => ({ response, checkboxChecked: false })
    if (refuse === undefined) {
      await ask(parent, [
        type === 'error' || type === 'warning' ? `--${type}` : '--info',
        `--ok-label=${accept}`,
        ...common,
      ])
      return answered(0)
    }
    const { code, text: pressed } = await ask(parent, [
      '--question',
      `--ok-label=${accept}`,
      `--cancel-label=${refuse}`,
      ...buttons.slice(2).map((label) => `--extra-button=${label}`),
      // The key that is pressed by chance must not do what the application thinks dangerous.
      ...(options.defaultId ? ['--default-cancel'] : []),
      ...common,
    ])
    if (code === 0) return answered(0)
    const other = buttons.indexOf(pressed, 2)
    if (other > 0) return answered(other)
    // The second button and closing the dialog look the same from here.
    return answered(buttons.length === 2 ? 1 : cancelIdOf(options))
  },

  showErrorBox(title: string, content: string): void {
    void dialog.showMessageBox({ type: 'error', title, message: content }).catch(() => {
      console.error(`${title}: ${content}`)
    })
  },

  async showOpenDialog(
    first: object,
    second?: FileOptions,
  ): Promise<{ canceled: boolean; filePaths: string[] }> {
    const { parent, options } = split<FileOptions>(first, second)
    const { properties = [] } = options
    const { code, text } = await ask(parent, [
      ...fileArguments(options),
      ...(properties.includes('openDirectory') ? ['--directory'] : []),
      ...(properties.includes('multiSelections') ? ['--multiple', '--separator=\n'] : []),
    ])
    return code === 0 ? { canceled: false, filePaths: text.split('\n') } : { canceled: true, filePaths: [] }
  },

  async showSaveDialog(
    first: object,
    second?: FileOptions,
  ): Promise<{ canceled: boolean; filePath: string }> {
    const { parent, options } = split<FileOptions>(first, second)
    const { code, text } = await ask(parent, [...fileArguments(options), '--save', '--confirm-overwrite'])
    return { canceled: code !== 0, filePath: code === 0 ? text : '' }
  },
}
