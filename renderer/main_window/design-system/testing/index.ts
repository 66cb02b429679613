export { show } from './show.tsx'
export { showPages } from './show-pages.tsx'
