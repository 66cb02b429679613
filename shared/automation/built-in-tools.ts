export type ToolCategory = 'observe' | 'act' | 'transform' | 'output' | 'interact'

/** A tool that the assistant has by itself, as it and people are told of it. */
export interface AutomateBuiltInTool {
  readonly name: string
  readonly category: ToolCategory
  /** It deletes, moves or runs things. */
  readonly destructive?: boolean
  /** It works on the texts that a run keeps. */
  readonly content?: boolean
  readonly description: string
}

/** Wherever tools are listed, they stand in this order. */
export const AUTOMATE_BUILT_IN_TOOLS = [
  {
    name: 'analyze_table',
    category: 'observe',
    description: 'Count, filter, aggregate and list rows of a CSV/TSV/Excel file exactly.',
  },
  {
    name: 'find_all_text',
    category: 'observe',
    description: 'Find every occurrence of text in the focused app.',
  },
  {
    name: 'get_all_interactive_elements',
    category: 'observe',
    description: 'See the focused app: its controls, grouped, with refs to act on.',
  },
  {
    name: 'get_document_content',
    category: 'observe',
    description: 'Read the text of the document open in the focused app.',
  },
  {
    name: 'get_file_info',
    category: 'observe',
    description: 'Size, type and dates of a file or folder.',
  },
  {
    name: 'get_installed_apps',
    category: 'observe',
    description: 'List the apps installed on this computer.',
  },
  {
    name: 'get_running_app_names',
    category: 'observe',
    description: 'List the apps currently running.',
  },
  {
    name: 'get_selected_text',
    category: 'observe',
    description: 'Read the text currently selected in the focused app.',
  },
  {
    name: 'get_stored_content',
    category: 'observe',
    content: true,
    description: 'Read a saved source or generated draft back in full by id.',
  },
  {
    name: 'list_stored_content',
    category: 'observe',
    content: true,
    description: 'List every saved source and generated draft with its id.',
  },
  {
    name: 'list_directory',
    category: 'observe',
    description: 'List the contents of a folder.',
  },
  {
    name: 'read_clipboard',
    category: 'observe',
    description: 'Read the clipboard.',
  },
  {
    name: 'read_screen_text',
    category: 'observe',
    description: 'Read the text in the current app or web page.',
  },
  {
    name: 'read_user_file',
    category: 'observe',
    description: 'Read a document (text, Word, PowerPoint, Excel, PDF) as Markdown.',
  },
  {
    name: 'search_files',
    category: 'observe',
    description: 'Find files by name.',
  },
  {
    name: 'search_in_files',
    category: 'observe',
    description: 'Search inside files for text.',
  },
  {
    name: 'transcribe_media',
    category: 'observe',
    description: 'Transcribe an audio or video file on-device, with timestamps.',
  },
  {
    name: 'web_search',
    category: 'observe',
    description: 'Quick web answer with source snippets.',
  },
  {
    name: 'search_web_content',
    category: 'observe',
    description: 'Research the web and read the top results back in full.',
  },
  {
    name: 'append_to_file',
    category: 'act',
    description: 'Append text to a file.',
  },
  {
    name: 'click_element',
    category: 'act',
    description: 'Click a control in the focused app.',
  },
  {
    name: 'click_element_by_index',
    category: 'act',
    description: 'Click a highlighted control by its number.',
  },
  {
    name: 'copy_path',
    category: 'act',
    description: 'Copy a file or folder.',
  },
  {
    name: 'copy_selection',
    category: 'act',
    description: 'Copy the current selection.',
  },
  {
    name: 'create_directory',
    category: 'act',
    description: 'Create a folder.',
  },
  {
    name: 'delete_path',
    category: 'act',
    destructive: true,
    description: 'Delete a file or folder.',
  },
  {
    name: 'edit_user_file',
    category: 'act',
    description: 'Edit a document in place.',
  },
  {
    name: 'find_and_select_text',
    category: 'act',
    description: 'Find text in the focused app and select it.',
  },
  {
    name: 'keyboard_shortcut',
    category: 'act',
    description: 'Press a keyboard shortcut.',
  },
  {
    name: 'move_path',
    category: 'act',
    destructive: true,
    description: 'Move or rename a file or folder.',
  },
  {
    name: 'open_app',
    category: 'act',
    description: 'Open an app.',
  },
  {
    name: 'open_path',
    category: 'act',
    description: 'Open a file or folder with its default app.',
  },
  {
    name: 'open_webpage',
    category: 'act',
    description: 'Open a web page in the Norvanta browser.',
  },
  {
    name: 'open_in_default_browser',
    category: 'act',
    description: "Open a URL in the user's default browser.",
  },
  {
    name: 'run_command',
    category: 'act',
    destructive: true,
    description: 'Run a shell command.',
  },
  {
    name: 'run_skill_script',
    category: 'act',
    destructive: true,
    description: 'Run a script bundled with an AI Skill.',
  },
  {
    name: 'run_ui_plan',
    category: 'act',
    description: 'Predict several clicks, typing and reads, and run them in one go until one fails.',
  },
  {
    name: 'run_ui_steps',
    category: 'act',
    description: 'Run a sequence of clicks, typing and shortcuts in one go, such as a recorded skill.',
  },
  {
    name: 'search_browser',
    category: 'act',
    description: "Search in the user's default browser.",
  },
  {
    name: 'select_all_text',
    category: 'act',
    description: 'Select all text in the focused app.',
  },
  {
    name: 'write_user_file',
    category: 'act',
    description: 'Create a document (text, Word, PowerPoint, Excel, PDF) from Markdown.',
  },
  {
    name: 'generate_text',
    category: 'transform',
    content: true,
    description: 'Write long-form text, optionally from saved sources.',
  },
  {
    name: 'summarize_text',
    category: 'transform',
    content: true,
    description: 'Summarize saved or selected text of any length.',
  },
  {
    name: 'translate_text',
    category: 'transform',
    content: true,
    description: 'Translate saved or selected text of any length.',
  },
  {
    name: 'draft_email',
    category: 'output',
    description: 'Open a draft, optionally with attachments, in the default mail client (never sends).',
  },
  {
    name: 'paste_content',
    category: 'output',
    description: 'Paste saved content into the focused app.',
  },
  {
    name: 'respond_to_user',
    category: 'output',
    description: 'Deliver the final answer. Always enabled.',
  },
  {
    name: 'type_stored_content',
    category: 'output',
    description: 'Type saved content into the focused app.',
  },
  {
    name: 'type_text',
    category: 'output',
    description: 'Type text into the focused app.',
  },
  {
    name: 'request_user_input',
    category: 'interact',
    description: 'Ask a question mid-run (answered from hitlAnswers over the API).',
  },
  {
    name: 'find_tools',
    category: 'interact',
    description: 'Look up MCP tools a run withheld to save context.',
  },
] as const satisfies readonly AutomateBuiltInTool[]

export type BuiltInToolName = (typeof AUTOMATE_BUILT_IN_TOOLS)[number]['name']
