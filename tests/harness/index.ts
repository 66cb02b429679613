export { type Account, signIn, signUp } from './account.ts'
export { eventually, Norvanta, type StartOptions } from './norvanta.ts'
