export { Remembered } from './remembered.ts'
export { addSignInPages } from './routes.ts'
