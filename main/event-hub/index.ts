export { restoreUserScope } from './stored-user.ts'
export { UserScope } from './user-scope.ts'
