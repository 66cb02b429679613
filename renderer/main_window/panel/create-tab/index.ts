/** Texts from the model on this computer: what can be asked for, and how far one is. */
export { CreateTab } from './create-tab.tsx'
export { ModelDownloadPrompt } from './model-download-prompt.tsx'
export { TextGenerationDisabledNotice } from './text-generation-disabled-notice.tsx'
export { TextGenerationStatus } from './text-generation-status.tsx'
