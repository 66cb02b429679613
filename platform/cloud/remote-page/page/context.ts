import { createContext, useContext } from 'react'
import { useStore } from 'zustand'
import type { Remote, RemoteState } from './remote.ts'

export const RemoteContext = createContext<Remote | null>(null)

export const useRemote = (): Remote => {
  const remote = useContext(RemoteContext)
  if (!remote) throw new Error('Nobody is signed in.')
  return remote
}

export const useRemoteState = <Part>(select: (state: RemoteState) => Part): Part =>
  useStore(useRemote().store, select)
