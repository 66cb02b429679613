/** The assistant for programs that speak to language models. */
export { chatRoutes } from './chat-routes.ts'
