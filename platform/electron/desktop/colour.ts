/** A colour of a web page as the window system knows it; what isn't a plain colour is white. */
export const colourOf = (text: string | undefined): number => {
  const digits = /^#(?:[\da-f]{2})?([\da-f]{6})$/i.exec(text ?? '')?.[1]
  if (digits) return Number.parseInt(digits, 16)
  const short = /^#([\da-f])([\da-f])([\da-f])$/i.exec(text ?? '')
  if (short) return Number.parseInt(`${short[1]}${short[1]}${short[2]}${short[2]}${short[3]}${short[3]}`, 16)
  const parts = /^rgba?\((\d+)[, ]+(\d+)[, ]+(\d+)/i.exec(text ?? '')
  if (parts) return (Number(parts[1]) << 16) | (Number(parts[2]) << 8) | Number(parts[3])
  return 0xffffff
}
