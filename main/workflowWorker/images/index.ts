/** Pictures that a model is to look at. */
export { loadImage } from './load-image.ts'
