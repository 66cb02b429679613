/** The model behind the assistant, as its framework and the running server know it. */
export { ChatServer } from './chat-server.ts'
export { createGenerationModel } from './generation-model.ts'
export { type AnswerExtras, LlamaServerChatProvider } from './llama-server-chat-provider.ts'
export { asObject } from './tool-calls.ts'
export { type OpenAITool, toOpenAITool } from './tool-definitions.ts'
