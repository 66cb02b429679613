/** The ready-made parts for what floats above the page, wrapped once in the product's look. */
export { CircularProgress } from './circular-progress.tsx'
export { Dialog, type DialogProps } from './dialog.tsx'
export { type FieldSize, fieldFrame } from './field-look.ts'
export { /** @public */ floatingItem, /** @public */ floatingSurface } from './floating.ts'
export { Menu, MenuHeading, MenuItem, MenuPopover, MenuSection } from './menu.tsx'
export { PopoverContent } from './popover-content.ts'
export { Select, /** @public */ type SelectOption } from './select.tsx'
export { Tooltip, type TooltipPlacement } from './tooltip.tsx'
