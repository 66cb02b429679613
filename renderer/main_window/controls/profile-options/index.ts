/** What can be done with the profile that is open in the editor, as a whole. */
export { ProfileOptionsPopover } from './profile-options-popover.tsx'
