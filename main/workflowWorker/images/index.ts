/** Pictures that the model is to look at. */
export { loadImage } from './load-image.ts'
export { type Pictures, picturesOf } from './pictures.ts'
