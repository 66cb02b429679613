/** What people use their computer for, and the choice of what to see of it. */

export { INTERESTS, interestIconOf } from './interests.ts'
export { InterestsFilter } from './interests-filter.tsx'
