/** Pictures that a model is to look at. */
export { loadPicture } from './load-picture.ts'
