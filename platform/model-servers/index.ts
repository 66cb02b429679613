/** What the programs have in common that play the servers of models. */
export { endWithOwner } from './end-with-owner.ts'
export { readOptions } from './options.ts'
