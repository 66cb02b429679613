export { signIn, signOut, signUp } from './account.ts'
export { eventually, Norvanta, type StartOptions } from './norvanta.ts'
export { Phone } from './phone.ts'
