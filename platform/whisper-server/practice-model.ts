/** The program that is started for a model looks for it, too. */
const MARK = 'norvanta.practice'

/**
 * The file of a model for the recogniser of this machine, which brings its own. It is downloaded and loaded like any
 * other.
 */
export const practiceModel = (): Buffer => Buffer.from(`${MARK}: the speech recogniser of this machine\n`)

export const isPracticeModel = (file: Buffer): boolean => file.subarray(0, MARK.length).toString() === MARK
