export { arrivesUntouched } from './arrives-untouched.ts'
export { askOutside, type OutsideAnswer } from './ask-outside.ts'
export { fetchOutside } from './fetch-outside.ts'
