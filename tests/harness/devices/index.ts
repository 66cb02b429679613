/** What people have around their computer: they speak, look into a camera, or use another device. */
export { Camera } from './camera.ts'
export { CloudPage } from './cloud-page.ts'
export { drawFace, type Look } from './drawn-face.ts'
export { Microphone } from './microphone.ts'
export { Phone } from './phone.ts'
export { PhonePage } from './phone-page.ts'
export { Speaker } from './speaker.ts'
