/** Calls the objects by which Windows and its programs offer what they can do. It loads only on Windows. */
export {
  action,
  addressAt,
  type ComObject,
  create,
  givesNumber,
  givesObject,
  givesText,
  givesValue,
  guid,
  pointOf,
  release,
  slowAction,
  startCom,
  type Value,
  wholeNumber,
  withText,
} from './com.ts'
export { createText } from './values.ts'
