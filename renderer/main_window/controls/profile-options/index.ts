/** What can be done with the profile that is open in the editor, as a whole. */
export { DeleteProfileDialog } from './delete-profile-dialog.tsx'
export { ProfileLanguageVariants } from './profile-language-variants.tsx'
export { ProfileOptionsPopover } from './profile-options-popover.tsx'
