/** The articles of the help center: read, searched, and found for a question. */
export { bundledKnowledgeRoot, KnowledgeBaseService } from './knowledge-base-service.ts'
export { KnowledgeChannel } from './knowledge-channel.ts'
export { resolveRunHelp } from './run-help.ts'
