export { type Account, Accounts, isEmail } from './accounts.ts'
