/** The ready-made parts for what floats above the page, wrapped once in the product's look. */
export { Tooltip, type TooltipPlacement } from './tooltip.tsx'
