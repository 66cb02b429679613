/** The headers of pages and sections, and what they are laid out with. */
export { default as BreadcrumbBar } from './breadcrumb-bar.tsx'
export * from './header-containers.ts'
export { default as NumberedSection } from './numbered-section.tsx'
export { PageWrapper } from './page-wrapper.tsx'
/** The profile editor's own family: `profileHeader.HeaderWrap` is not the `HeaderWrap` of lists. */
export * as profileHeader from './profile-header.ts'
export { Section } from './section.tsx'
export { StepHeading } from './step-heading.ts'
