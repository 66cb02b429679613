export { type Account, signUp } from './account.ts'
export { Norvanta, type StartOptions } from './norvanta.ts'
