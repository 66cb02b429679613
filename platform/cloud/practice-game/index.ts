/** A device that is no computer: what it is called, what it can do, and how much it takes. */
export { practiceGameControls, practiceGameTexts, practiceGameType } from './practice-game.ts'
