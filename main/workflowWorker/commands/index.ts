/** Programs of this computer, which run once the person has allowed it. */
export { runCommand } from './run-command.ts'
export { runSkillScript } from './run-skill-script.ts'
