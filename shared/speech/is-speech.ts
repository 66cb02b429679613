/** Whether somebody said that. Whisper writes what else it hears in brackets: "[BLANK_AUDIO]", "(music)". */
export const isSpeech = (text: string): boolean => !/^\s*(?:\[.*\]|\(.*\))?\s*$/s.test(text)
