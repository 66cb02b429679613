/**
 * The means of journeys: the application, the people in front of it, and their devices.
 *
 * For others:
 * - `Norvanta`: the running application, in which a journey does what a person does
 * - `installSignedIn`: a machine on which somebody is signed in
 * - `Phone`, `Microphone`, `Camera`: their other device, and what they say and look like
 * - `Speaker`: says a command until it is understood, and never twice
 * - `FacePointer`: brings the pointer to something with the head, and presses it with a smile
 * - `PanelPointer`: the real mouse over the panel
 * - `startAssistant`: the assistant in front of somebody, with its model played by the test
 * - `startObedientAssistant`: the same with a model that takes the steps it is given
 * - `ScreenReader`: what somebody hears who can't see the screen, where the program `orca` is installed
 * - `openLetter`: a program in which every key stands as it came
 * - `chooseFile`: names a file in the system's dialog
 * - `openDocument`: a letter in the window of a word processor
 * - `convertDocuments`: LibreOffice, which opens what the assistant writes and makes what it reads
 */

export { createAccount, signIn, signOut, signUp } from './account.ts'
export {
  type Assistant,
  type ObedientAssistant,
  openAssistant,
  playAssistant,
  say,
  sendFromPanel,
  startAssistant,
  startObedientAssistant,
  use,
} from './assistant.ts'
export { chooseFile } from './choose-file.ts'
export {
  Camera,
  CloudPage,
  drawFace,
  type Look,
  Microphone,
  Phone,
  PhonePage,
  Speaker,
} from './devices/index.ts'
export { countDictations } from './dictations.ts'
export { FacePointer } from './face-pointer.ts'
export { takesKeysIn, takesKeysInPanel } from './keyboard.ts'
export { installJotter, openLetter } from './letter.ts'
export { goToItem } from './lists.ts'
export { offerModels, serveModels } from './models.ts'
export { eventually, Norvanta, type StartOptions } from './norvanta.ts'
export { convertDocuments, openDocument } from './office.ts'
export { PanelPointer } from './panel-pointer.ts'
export { ScreenReader } from './screen-reader.ts'
export { ada, connectedComputer, installSignedIn } from './signed-in.ts'
