/** What other programs bring into a run: tools of their own, and whole conversations. */
export { createClientTool } from './client-tool.ts'
export { enforcedSchemaOf, ledConversationOf } from './led-conversation.ts'
