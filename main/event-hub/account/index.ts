/** The user whose data this process works with, and what it knows of the account. */
export { AccountRecords } from './account-records.ts'
export { restoreUserScope } from './stored-user.ts'
export { UserScope } from './user-scope.ts'
