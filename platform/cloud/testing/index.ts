export { type Person, signUp } from './person.ts'
