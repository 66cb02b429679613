export { type Account, Accounts, isEmail, localesOf, normalizedEmail } from './accounts.ts'
export { MAX_PASSWORD_LENGTH, MIN_PASSWORD_LENGTH } from './passwords.ts'
export { addAccountRoutes } from './routes.ts'
