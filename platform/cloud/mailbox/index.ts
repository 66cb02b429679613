export { Mailbox } from './mailbox.ts'
export { addMailbox } from './routes.ts'
