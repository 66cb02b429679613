/** Whether commands can press keys and move the mouse. */
export { describeKeyboardTrouble, useKeyboardWorkerStatus } from './use-keyboard-worker-status.tsx'
