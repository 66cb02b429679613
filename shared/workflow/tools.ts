/** What people read of a tool: its name, and what is going on while it runs. */
interface ToolWords {
  readonly title: string
  readonly progress: string
}

/** Every tool that the assistant may have, in the order in which they are told to other devices. */
const tools = {
  analyze_table: { title: 'Analyze a table', progress: 'Analyzing the table' },
  append_to_file: { title: 'Append to a file', progress: 'Appending to a file' },
  click_element_by_index: {
    title: 'Click a highlighted element',
    progress: 'Clicking a highlighted element',
  },
  click_element: { title: 'Click an element', progress: 'Clicking an element' },
  copy_path: { title: 'Copy a file or folder', progress: 'Copying a file or folder' },
  copy_selection: { title: 'Copy selection', progress: 'Copying the selection' },
  create_directory: { title: 'Create a folder', progress: 'Creating a folder' },
  create_google_doc: { title: 'Create a Google Doc', progress: 'Creating a Google Doc' },
  create_google_sheet: { title: 'Create a Google Sheet', progress: 'Creating a Google Sheet' },
  create_google_slides: { title: 'Create Google Slides', progress: 'Creating Google Slides' },
  delete_path: { title: 'Delete a file or folder', progress: 'Deleting a file or folder' },
  draft_email: { title: 'Draft an email', progress: 'Drafting an email' },
  draft_gmail: { title: 'Draft an email in Gmail', progress: 'Drafting an email in Gmail' },
  edit_user_file: { title: "Edit a user's file", progress: "Editing a user's file" },
  execute_app_action: { title: 'Execute an app action', progress: 'Running an app action' },
  find_all_text: { title: 'Find all text', progress: 'Finding all text' },
  find_and_select_text: { title: 'Find and select text', progress: 'Finding and selecting text' },
  find_tools: { title: 'Find more tools', progress: 'Looking for more tools' },
  generate_text: { title: 'Generate text', progress: 'Generating text' },
  get_all_interactive_elements: {
    title: 'Get all interactive elements',
    progress: 'Looking at interactive elements',
  },
  get_all_text_elements_content: {
    title: 'Get all text element content',
    progress: 'Reading on-screen text',
  },
  get_all_text_elements_names: { title: 'Get all text element names', progress: 'Reading on-screen labels' },
  get_available_profile_actions: {
    title: 'Get available profile actions',
    progress: 'Checking available actions',
  },
  get_document_content: { title: 'Get document content', progress: 'Reading the document' },
  get_file_info: { title: 'Get file info', progress: 'Getting file info' },
  get_installed_apps: { title: 'Get installed apps', progress: 'Checking installed apps' },
  get_running_app_names: { title: 'Get running app names', progress: 'Checking running apps' },
  get_selected_text: { title: 'Get selected text', progress: 'Reading the selected text' },
  get_stored_content: { title: 'Get stored content', progress: 'Retrieving saved content' },
  keyboard_shortcut: { title: 'Keyboard shortcuts', progress: 'Using a keyboard shortcut' },
  list_directory: { title: 'List a folder', progress: 'Listing a folder' },
  list_stored_content: { title: 'List saved content', progress: 'Reviewing saved content' },
  move_path: { title: 'Move a file or folder', progress: 'Moving a file or folder' },
  open_app: { title: 'Open an app', progress: 'Opening an app' },
  open_in_default_browser: { title: 'Open in default browser', progress: 'Opening in your browser' },
  open_path: { title: 'Open a file or folder', progress: 'Opening a file or folder' },
  open_webpage: { title: 'Open a webpage', progress: 'Opening a webpage' },
  paste_content: { title: 'Paste content', progress: 'Pasting content' },
  read_clipboard: { title: 'Read the clipboard', progress: 'Reading the clipboard' },
  read_screen_text: { title: 'Read the text on screen', progress: 'Reading the screen' },
  read_user_file: { title: "Read a user's file", progress: "Reading a user's file" },
  request_user_input: { title: 'Ask you a question', progress: 'Waiting for your input' },
  respond_to_user: { title: 'Respond to user', progress: 'Responding' },
  run_command: { title: 'Run a command', progress: 'Running a command' },
  run_skill_script: { title: 'Run a skill script', progress: 'Running a skill script' },
  run_ui_plan: { title: 'Run several predicted UI steps', progress: 'Running UI steps' },
  run_ui_steps: { title: 'Run a sequence of UI steps', progress: 'Running UI steps' },
  search_browser: { title: 'Search in browser', progress: 'Searching the browser' },
  search_files: { title: 'Search for files', progress: 'Searching for files' },
  search_google_drive: { title: 'Search Google Drive', progress: 'Searching Google Drive' },
  search_in_files: { title: 'Search inside files', progress: 'Searching inside files' },
  search_web_content: { title: 'Research the web', progress: 'Researching the web' },
  select_all_text: { title: 'Select all text', progress: 'Selecting all text' },
  summarize_text: { title: 'Summarize text', progress: 'Summarizing text' },
  transcribe_media: { title: 'Transcribe audio or video', progress: 'Transcribing audio' },
  translate_text: { title: 'Translate text', progress: 'Translating text' },
  type_stored_content: { title: 'Type stored content', progress: 'Typing saved content' },
  type_text: { title: 'Type text', progress: 'Typing text' },
  web_search: { title: 'Search the web', progress: 'Searching the web' },
  write_user_file: { title: "Write a user's file", progress: "Writing a user's file" },
  unknown: { title: 'Unknown tool', progress: 'Working' },
} as const satisfies Record<string, ToolWords>

export type WorkflowToolId = keyof typeof tools

/** Its step is what the assistant says to the person, not something that it did. */
export const REPLY_TOOL = 'respond_to_user' satisfies WorkflowToolId

const pick = (which: keyof ToolWords) =>
  Object.fromEntries(Object.entries(tools).map(([id, words]) => [id, words[which]])) as Readonly<
    Record<WorkflowToolId, string>
  >

export const WorkflowTools = pick('title')
export const WorkflowToolProgressLabels = pick('progress')

export const isWorkflowTool = (name: string | undefined): name is WorkflowToolId =>
  name !== undefined && Object.hasOwn(tools, name)

/** Whether it is a tool of a connector, from outside Norvanta. */
export const isMcpToolName = (name = ''): boolean => name.startsWith('mcp__')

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
