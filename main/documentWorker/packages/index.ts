/** Files that are archives of other files, as those of Word, PowerPoint and Excel are. */
export {
  /** @public For those who open such a file with a library. */
  checkUnpackedSize,
  /** @public For documents that are written. */
  packFiles,
  unpackFiles,
} from './packed-files.ts'
