/**
 * The word between two others for which a button may have the sign "&", in the languages that have one. Alone it may
 * be the name of a button itself.
 */
export const spokenAnd = /(?<=\S\s)(?:and|und|et|y|e)(?=\s\S)/giu
