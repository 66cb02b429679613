/** What it would mean to type, press or read in the program in front, by which the person is asked or not. */
export {
  actsOfKeys,
  actsOfPress,
  actsOfText,
  noteReadingInFront,
  readingInFront,
  typedLinesOf,
} from './consent.ts'
