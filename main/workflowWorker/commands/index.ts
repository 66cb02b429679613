/** Programs of this computer, started by a command line that the person has allowed. */
export { runCommand } from './run-command.ts'
