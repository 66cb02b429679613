/** Limits and names that several processes, stored files or other programs rely on. */

/** After the last keystroke, before a search uses what was written. */
export const DEBOUNCE_MS = 300

/** Where other programs on this computer reach the automation API unless the port is taken. */
export const AUTOMATE_HTTP_SERVER_PORT = 4317

/** Longer drafts don't fit into a link that opens the e-mail program; counted as it is encoded. */
export const MAX_MAILTO_BODY_ENCODED_CHARS = 1500
/** All attachments of a draft together, in bytes. */
export const MAX_EMAIL_ATTACHMENTS_BYTES = 25 * 1024 * 1024

/** The longest command or text that another device may send, in characters. */
export const MAX_PHRASE_LENGTH = 10_000

export const PROJECT_NAME_MAX_LENGTH = 80
export const PROJECT_DESCRIPTION_MAX_LENGTH = 300
export const PROJECT_INSTRUCTIONS_MAX_LENGTH = 6000
export const PROJECT_STARTER_PROMPTS_MAX = 6
/** The schema that the manifest of a project's package names. */
export const PROJECT_PACKAGE_SCHEMA = 'norvanta.project/v1'
/** Describes the project, in its folder as in a package. */
export const PROJECT_PACKAGE_FILE = 'PROJECT.md'
export const PROJECT_REFERENCES_DIR = 'references'

/** A scheduled task remembers this many of its runs. */
export const SCHEDULED_TASK_RUN_LOG_LIMIT = 20

/** The steps of a skill that was recorded, among its references. */
export const STEPS_FILE_NAME = 'steps.json'
