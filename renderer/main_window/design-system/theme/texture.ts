/// <reference types="vite/client" />
import address from './texture.svg?no-inline'

/** The quiet lines behind landing pages. */
export const textureSvg: string = address
