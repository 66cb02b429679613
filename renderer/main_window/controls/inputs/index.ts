/** Fields for what people give a control, and for the other lists of a profile. */
export { AssociatedProgramsField } from './associated-programs-field.tsx'
export { ControlInputRow } from './control-input-row.tsx'
export { ControlTypeField } from './control-type-field.tsx'
export { InputTypeChooser } from './input-type-chooser.tsx'
export { DictationPhraseField, SuggestedPromptField } from './text-fields.tsx'
