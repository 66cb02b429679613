import type { BuiltInToolName } from '#shared/automation'
import { humanizeKey } from '#shared/lib'
import type { IconName } from '#shared/theme'

/** What every process knows of a tool. What it does, and what asks first, stands with the tool itself. */
export interface ToolFacts {
  readonly title: string
  /** The words for it while it runs. */
  readonly progress: string
  readonly icon: IconName
  /** The argument that names the file or folder which it makes or changes. */
  readonly writes?: 'filePath' | 'dirPath' | 'destination'
  /** The argument that names the folder in which it works, or a file there. */
  readonly reads?: 'dirPath' | 'directory' | 'filePath'
  /** The tool looks for something in the person's files. */
  readonly looksIntoFiles?: boolean
  /** The tool brings a text to where it is wanted: into a file, a draft or another program. */
  readonly delivers?: boolean
  /** The text that it was called for, or Markdown that tells what it found; else what it says is shown as it is. */
  readonly result?: 'text' | 'markdown'
  /** The tool works in Norvanta's browser out of sight, or opens the address in its argument "url". */
  readonly browses?: 'unseen' | 'url'
}

/** Every tool that the assistant may have, in the order in which they are told to other devices. */
const tools = {
  analyze_table: {
    title: 'Analyze a table',
    progress: 'Analyzing the table',
    icon: 'presentationChart',
    looksIntoFiles: true,
    result: 'markdown',
  },
  append_to_file: {
    title: 'Append to a file',
    progress: 'Appending to a file',
    icon: 'addRow',
    writes: 'filePath',
    delivers: true,
  },
  click_element_by_index: {
    title: 'Click a highlighted element',
    progress: 'Clicking a highlighted element',
    icon: 'cursorClick',
  },
  click_element: {
    title: 'Click an element',
    progress: 'Clicking an element',
    icon: 'cursorClick',
  },
  copy_path: {
    title: 'Copy a file or folder',
    progress: 'Copying a file or folder',
    icon: 'duplicate',
    writes: 'destination',
  },
  copy_selection: {
    title: 'Copy selection',
    progress: 'Copying the selection',
    icon: 'duplicate',
  },
  create_directory: {
    title: 'Create a folder',
    progress: 'Creating a folder',
    icon: 'folderPlus',
    writes: 'dirPath',
  },
  create_google_doc: {
    title: 'Create a Google Doc',
    progress: 'Creating a Google Doc',
    icon: 'googleDocs',
    delivers: true,
    browses: 'unseen',
  },
  create_google_sheet: {
    title: 'Create a Google Sheet',
    progress: 'Creating a Google Sheet',
    icon: 'googleSheets',
    delivers: true,
    browses: 'unseen',
  },
  create_google_slides: {
    title: 'Create Google Slides',
    progress: 'Creating Google Slides',
    icon: 'googleSlides',
    delivers: true,
    browses: 'unseen',
  },
  delete_path: {
    title: 'Delete a file or folder',
    progress: 'Deleting a file or folder',
    icon: 'delete',
  },
  draft_email: {
    title: 'Draft an email',
    progress: 'Drafting an email',
    icon: 'mail',
    delivers: true,
  },
  draft_gmail: {
    title: 'Draft an email in Gmail',
    progress: 'Drafting an email in Gmail',
    icon: 'mail',
    delivers: true,
    browses: 'unseen',
  },
  edit_user_file: {
    title: "Edit a user's file",
    progress: "Editing a user's file",
    icon: 'edit',
    writes: 'filePath',
    delivers: true,
  },
  execute_app_action: {
    title: 'Execute an app action',
    progress: 'Running an app action',
    icon: 'lightning',
  },
  find_all_text: {
    title: 'Find all text',
    progress: 'Finding all text',
    icon: 'search',
  },
  find_and_select_text: {
    title: 'Find and select text',
    progress: 'Finding and selecting text',
    icon: 'search',
  },
  find_tools: {
    title: 'Find more tools',
    progress: 'Looking for more tools',
    icon: 'tools',
  },
  generate_text: {
    title: 'Generate text',
    progress: 'Generating text',
    icon: 'sparkles',
    result: 'text',
  },
  get_all_interactive_elements: {
    title: 'Get all interactive elements',
    progress: 'Looking at interactive elements',
    icon: 'virtualButton',
  },
  get_all_text_elements_content: {
    title: 'Get all text element content',
    progress: 'Reading on-screen text',
    icon: 'textT',
  },
  get_all_text_elements_names: {
    title: 'Get all text element names',
    progress: 'Reading on-screen labels',
    icon: 'textT',
  },
  get_available_profile_actions: {
    title: 'Get available profile actions',
    progress: 'Checking available actions',
    icon: 'command',
  },
  get_document_content: {
    title: 'Get document content',
    progress: 'Reading the document',
    icon: 'fileText',
  },
  get_file_info: {
    title: 'Get file info',
    progress: 'Getting file info',
    icon: 'details',
  },
  get_installed_apps: {
    title: 'Get installed apps',
    progress: 'Checking installed apps',
    icon: 'squaresFour',
  },
  get_running_app_names: {
    title: 'Get running app names',
    progress: 'Checking running apps',
    icon: 'squaresFour',
  },
  get_selected_text: {
    title: 'Get selected text',
    progress: 'Reading the selected text',
    icon: 'textT',
  },
  get_stored_content: {
    title: 'Get stored content',
    progress: 'Retrieving saved content',
    icon: 'clipboard',
  },
  keyboard_shortcut: {
    title: 'Keyboard shortcuts',
    progress: 'Using a keyboard shortcut',
    icon: 'keyboard',
  },
  list_directory: {
    title: 'List a folder',
    progress: 'Listing a folder',
    icon: 'folderOpen',
    reads: 'dirPath',
    looksIntoFiles: true,
  },
  list_stored_content: {
    title: 'List saved content',
    progress: 'Reviewing saved content',
    icon: 'clipboard',
  },
  move_path: {
    title: 'Move a file or folder',
    progress: 'Moving a file or folder',
    icon: 'forward',
    writes: 'destination',
  },
  open_app: {
    title: 'Open an app',
    progress: 'Opening an app',
    icon: 'virtualApps',
  },
  open_in_default_browser: {
    title: 'Open in default browser',
    progress: 'Opening in your browser',
    icon: 'globe',
    browses: 'url',
  },
  open_path: {
    title: 'Open a file or folder',
    progress: 'Opening a file or folder',
    icon: 'externalLink',
  },
  open_webpage: {
    title: 'Open a webpage',
    progress: 'Opening a webpage',
    icon: 'globe',
    browses: 'url',
  },
  paste_content: {
    title: 'Paste content',
    progress: 'Pasting content',
    icon: 'clipboard',
    delivers: true,
  },
  read_clipboard: {
    title: 'Read the clipboard',
    progress: 'Reading the clipboard',
    icon: 'clipboard',
  },
  read_screen_text: {
    title: 'Read the text on screen',
    progress: 'Reading the screen',
    icon: 'eye',
  },
  read_user_file: {
    title: "Read a user's file",
    progress: "Reading a user's file",
    icon: 'fileText',
    reads: 'filePath',
    looksIntoFiles: true,
    result: 'markdown',
  },
  request_user_input: {
    title: 'Ask you a question',
    progress: 'Waiting for your input',
    icon: 'chat',
  },
  respond_to_user: {
    title: 'Respond to user',
    progress: 'Responding',
    icon: 'idea',
  },
  run_command: {
    title: 'Run a command',
    progress: 'Running a command',
    icon: 'terminal',
  },
  run_skill_script: {
    title: 'Run a skill script',
    progress: 'Running a skill script',
    icon: 'code',
  },
  run_ui_plan: {
    title: 'Run several predicted UI steps',
    progress: 'Running UI steps',
    icon: 'listChecks',
  },
  run_ui_steps: {
    title: 'Run a sequence of UI steps',
    progress: 'Running UI steps',
    icon: 'listChecks',
  },
  search_browser: {
    title: 'Search in browser',
    progress: 'Searching the browser',
    icon: 'globe',
  },
  search_files: {
    title: 'Search for files',
    progress: 'Searching for files',
    icon: 'search',
    reads: 'directory',
    looksIntoFiles: true,
  },
  search_google_drive: {
    title: 'Search Google Drive',
    progress: 'Searching Google Drive',
    icon: 'google',
    browses: 'unseen',
  },
  search_in_files: {
    title: 'Search inside files',
    progress: 'Searching inside files',
    icon: 'search',
    reads: 'directory',
    looksIntoFiles: true,
  },
  search_web_content: {
    title: 'Research the web',
    progress: 'Researching the web',
    icon: 'globe',
    result: 'markdown',
    browses: 'unseen',
  },
  select_all_text: {
    title: 'Select all text',
    progress: 'Selecting all text',
    icon: 'textT',
  },
  summarize_text: {
    title: 'Summarize text',
    progress: 'Summarizing text',
    icon: 'summarize',
    result: 'text',
  },
  transcribe_media: {
    title: 'Transcribe audio or video',
    progress: 'Transcribing audio',
    icon: 'microphone',
  },
  translate_text: {
    title: 'Translate text',
    progress: 'Translating text',
    icon: 'translate',
    result: 'text',
  },
  type_stored_content: {
    title: 'Type stored content',
    progress: 'Typing saved content',
    icon: 'keyboard',
    delivers: true,
  },
  type_text: {
    title: 'Type text',
    progress: 'Typing text',
    icon: 'keyboard',
  },
  web_search: {
    title: 'Search the web',
    progress: 'Searching the web',
    icon: 'search',
    result: 'markdown',
    browses: 'unseen',
  },
  write_user_file: {
    title: "Write a user's file",
    progress: "Writing a user's file",
    icon: 'edit',
    writes: 'filePath',
    delivers: true,
  },
  unknown: {
    title: 'Unknown tool',
    progress: 'Working',
    icon: 'tools',
  },
} as const satisfies Record<BuiltInToolName, ToolFacts> & Record<string, ToolFacts>

export type WorkflowToolId = keyof typeof tools

/** A tool of a connector, with the connector's name before its own. */
export type McpToolName = `mcp__${string}`

/** Its step is what the assistant says to the person, not something that it did. */
export const REPLY_TOOL = 'respond_to_user' satisfies WorkflowToolId

const pick = (which: 'title' | 'progress') =>
  Object.fromEntries(Object.entries(tools).map(([id, words]) => [id, words[which]])) as Readonly<
    Record<WorkflowToolId, string>
  >

export const WorkflowTools = pick('title')
export const WorkflowToolProgressLabels = pick('progress')

export const isWorkflowTool = (name: string | undefined): name is WorkflowToolId =>
  name !== undefined && Object.hasOwn(tools, name)

/** For tools of connectors. The connector comes first, so that none passes for a tool of ours. */
const outsideTool = (name: McpToolName): ToolFacts => {
  const [, connector = '', ...tool] = name.split('__')
  return { ...tools.unknown, title: `${connector}: ${humanizeKey(tool.join(' '))}`, result: 'markdown' }
}

/** Finds the facts of a tool, also for one that a later version or a connector has. */
export const toolFacts = (name = ''): ToolFacts =>
  isWorkflowTool(name) ? tools[name] : isMcpToolName(name) ? outsideTool(name) : tools.unknown

/** Whether it is a tool of a connector, from outside Norvanta. */
export const isMcpToolName = (name = ''): name is McpToolName => name.startsWith('mcp__')

const titlesOfStatuses: Readonly<Record<string, string>> = {
  planning: 'Planning the task',
  thinking: 'Thinking',
  initializing: 'Getting ready',
  completed: 'Finishing up',
  failed: 'Something went wrong',
  canceled: 'Canceling',
  'executing-org-block': 'Blocked by organization policy',
  'executing-destructive-block': 'Blocked to avoid unintended changes',
  'executing-type-focus-block': 'Blocked — could not type safely',
  'executing-permission-block': 'Blocked — file access not granted',
}

export const getWorkflowStepTitle = (status: string, toolName?: string): string =>
  isWorkflowTool(toolName)
    ? WorkflowToolProgressLabels[toolName]
    : ((Object.hasOwn(titlesOfStatuses, status) ? titlesOfStatuses[status] : undefined) ?? 'Working')

/** Longer names first, so that none is taken for the beginning of another. */
export const toolNameRegex = new RegExp(
  Object.keys(tools)
    .filter((name) => name !== 'unknown')
    .sort((one, other) => other.length - one.length)
    .join('|'),
  'g',
)
