/** Names that would reach into the workings of every record instead of naming a value. */
export const unsafeNames: readonly string[] = ['__proto__', 'constructor', 'prototype']
