export { pageReply } from './page-reply.ts'
export {
  JOIN_ORGANIZATION_PATH,
  MAILBOX_PATH,
  NEW_ORGANIZATION_PATH,
  ORGANIZATION_RULES_PATH,
  REVIEW_PATH,
} from './paths.ts'
export { Remembered } from './remembered.ts'
export { addSignInPages } from './routes.ts'
export { fill, type Texts, textsOf } from './texts.ts'
export { inputField, page } from './view.ts'
export { isOwnForm } from './visit.ts'
export { frameFor } from './welcome.ts'
