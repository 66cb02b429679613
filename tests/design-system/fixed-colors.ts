/** Pairs of text and ground that are part of the product's palette, although they are hard to read. */
export const fixedColors: readonly { text: string; ground: string; where: string }[] = []
